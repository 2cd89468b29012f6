#include "localserver/game/connection.h"

#include <arpa/inet.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cerrno>
#include <stdexcept>

#include "localserver/base/world.h"

namespace localserver {
namespace {

/// A client that does not read is given up.
constexpr size_t most_unsent = 8 << 20;

}  // namespace

int listenOn(int& port) {
    const int listener = ::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    const int on = 1;
    setsockopt(listener, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    address.sin_port = htons(static_cast<std::uint16_t>(port));
    auto* plain = reinterpret_cast<sockaddr*>(&address);
    socklen_t size = sizeof address;
    if (bind(listener, plain, size) != 0 || listen(listener, 64) != 0 || getsockname(listener, plain, &size) != 0) {
        close(listener);
        throw std::runtime_error("port " + std::to_string(port) + " is taken");
    }
    port = ntohs(address.sin_port);
    return listener;
}

Connection::Connection(int socket) : socket_(socket) {
    const int on = 1;
    setsockopt(socket_, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
}

Connection::~Connection() {
    ::close(socket_);
}

std::deque<Frame> Connection::receive() {
    char buffer[16384];
    const ssize_t size = recv(socket_, buffer, sizeof buffer, MSG_DONTWAIT);
    if (size == 0 || (size < 0 && errno != EAGAIN && errno != EINTR)) closed_ = true;
    if (size > 0) received_.append(buffer, static_cast<size_t>(size));
    std::deque<Frame> frames;
    try {
        while (auto frame = Frame::cutFrom(received_)) frames.push_back(std::move(*frame));
    } catch (const std::exception& error) {
        log("broken data from " + std::to_string(uid) + ": " + error.what());
        closed_ = true;
    }
    return frames;
}

void Connection::send(const std::string& bytes) {
    if (closed_ || last_) return;
    if (cut_next) {
        unsent_.append(bytes, 0, bytes.size() / 2);
        closeWhenSent();
    } else {
        unsent_ += bytes;
        flush();
    }
    if (unsent_.size() > most_unsent) closed_ = true;
}

void Connection::flush() {
    while (!unsent_.empty()) {
        const ssize_t size = ::send(socket_, unsent_.data(), unsent_.size(), MSG_DONTWAIT | MSG_NOSIGNAL);
        if (size < 0) {
            if (errno != EAGAIN && errno != EINTR) closed_ = true;
            return;
        }
        unsent_.erase(0, static_cast<size_t>(size));
    }
    if (last_) closed_ = true;
}

void Connection::closeWhenSent() {
    last_ = true;
    flush();
}

}  // namespace localserver
