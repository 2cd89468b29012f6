/*
 * Opens a TCP connection and moves bytes over it through a non-blocking socket. connectTcp() looks
 * the host up, begins the connection and waits for the outcome in short slices, so that it can be
 * cancelled meanwhile. The finished TcpStream sends what it can and keeps the rest in unsent_ for
 * the next flush(). Errors that only mean "not now" end a call quietly, while the others are
 * thrown as std::system_error.
 */
#include "net/socket/tcp_stream.h"

#include <fcntl.h>
#include <netdb.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cerrno>
#include <system_error>

#include "core/tools/loger.h"

namespace {

bool isWorthWaiting(int error) {
    return error == EAGAIN || error == EWOULDBLOCK || error == EINTR;
}

[[noreturn]] void fail(const char* what) {
    throw std::system_error(errno, std::generic_category(), what);
}

std::string describe(const addrinfo& address) {
    char host[NI_MAXHOST] = "?";
    getnameinfo(address.ai_addr, address.ai_addrlen, host, sizeof host, nullptr, 0, NI_NUMERICHOST);
    return host;
}

/// 0 when the connection stands, else the reason.
int awaitConnection(int socket, const std::atomic<bool>& cancelled) {
    // Each poll lasts at most 100 milliseconds, which is about how long a cancellation can go
    // unnoticed.
    pollfd wait{socket, POLLOUT, 0};
    while (!cancelled) {
        if (poll(&wait, 1, 100) <= 0) continue;
        int error = 0;
        socklen_t size = sizeof error;
        // A writable socket only says that the attempt is over; SO_ERROR says how it ended, with 0
        // for success.
        getsockopt(socket, SOL_SOCKET, SO_ERROR, &error, &size);
        return error;
    }
    return ECANCELED;
}

}  // namespace

TcpStream::~TcpStream() {
    close(socket_);
}

void TcpStream::flush() {
    while (!unsent_.empty()) {
        // Without MSG_NOSIGNAL, sending to a peer that has gone would raise SIGPIPE, which ends
        // the process by default.
        const ssize_t sent = send(socket_, unsent_.data(), unsent_.size(), MSG_NOSIGNAL);
        if (sent < 0 && isWorthWaiting(errno)) return;
        if (sent < 0) fail("cannot send");
        // The system may take only a part: of 1000 bytes with 600 sent, 400 stay and the loop
        // tries again.
        unsent_.erase(0, static_cast<std::size_t>(sent));
    }
}

std::size_t TcpStream::read(std::span<char> space) {
    const ssize_t received = recv(socket_, space.data(), space.size(), 0);
    if (received >= 0) return static_cast<std::size_t>(received);
    if (!isWorthWaiting(errno)) fail("cannot receive");
    return 0;
}

bool TcpStream::wait(int milliseconds) const {
    pollfd peer{socket_, POLLIN | POLLRDHUP, 0};
    // A timeout or a failed poll is no news of the peer and counts as true.
    return poll(&peer, 1, milliseconds) <= 0 || (peer.revents & (POLLRDHUP | POLLHUP | POLLERR)) == 0;
}

void TcpStream::giveUpAfter(int seconds) const {
    const auto set = [this](int level, int option, int value) {
        setsockopt(socket_, level, option, &value, sizeof value);
    };
    constexpr int Questions = 3;
    set(SOL_SOCKET, SO_KEEPALIVE, 1);
    // For 30 seconds, the first question goes out after 10 seconds of silence and the next ones 10
    // seconds apart. Keepalive asks only on an idle line; the user timeout, in milliseconds, also
    // covers sent bytes that nobody acknowledges. Below 3 seconds the division gives 0, which the
    // system does not accept as a pause.
    for (const int pause : {TCP_KEEPIDLE, TCP_KEEPINTVL}) set(IPPROTO_TCP, pause, seconds / Questions);
    set(IPPROTO_TCP, TCP_USER_TIMEOUT, seconds * 1000);
}

TcpConnect connectTcp(const std::string& host, int port, const std::atomic<bool>& cancelled) {
    addrinfo wanted{};
    wanted.ai_socktype = SOCK_STREAM;
    addrinfo* found = nullptr;
    if (const int error = getaddrinfo(host.c_str(), std::to_string(port).c_str(), &wanted, &found))
        return {nullptr, false, host + ": " + gai_strerror(error)};
    const std::unique_ptr<addrinfo, decltype(&freeaddrinfo)> address(found, freeaddrinfo);

    const int socket = ::socket(address->ai_family, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    if (socket < 0) return {nullptr, false, std::generic_category().message(errno)};
    // The stream owns the socket from here on, so the failing return below closes it too.
    auto stream = std::make_shared<TcpStream>(socket);
    const int atOnce = 1;
    // Small frames leave at once instead of waiting until earlier ones are acknowledged.
    setsockopt(socket, IPPROTO_TCP, TCP_NODELAY, &atOnce, sizeof atOnce);
    // It fails after seven seconds: one that began while the line was gone would ask ever more seldom, for two minutes.
    const int repetitions = 2;
    setsockopt(socket, IPPROTO_TCP, TCP_SYNCNT, &repetitions, sizeof repetitions);

    Loger::Debug("连接服务器： " + describe(*address) + ":" + std::to_string(port));
    int error = 0;
    // EINPROGRESS is the usual answer of a non-blocking socket and no failure; any other error is
    // final.
    if (connect(socket, address->ai_addr, address->ai_addrlen) != 0)
        error = errno == EINPROGRESS ? awaitConnection(socket, cancelled) : errno;
    if (error) return {nullptr, true, std::generic_category().message(error)};
    return {std::move(stream), true, ""};
}
