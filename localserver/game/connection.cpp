/*
 * Moves bytes between one client's socket and two buffers, and cuts what arrives into frames.
 * Every read and write uses MSG_DONTWAIT, so a slow client holds up nobody. Ending is a mark only:
 * `closed_` is set here, and the destructor closes the socket once the owner removes the object.
 */
#include "localserver/game/connection.h"

#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cerrno>
#include <stdexcept>

#include "localserver/base/world.h"

namespace localserver {
namespace {

using std::chrono::steady_clock;

/// A client that does not read is given up. The system keeps some megabytes more for him.
constexpr size_t most_unsent = 256 << 10;
/// To say who he is, and to take in what is said to him at the end.
constexpr std::chrono::seconds patience{5};

}  // namespace

Connection::Connection(int socket) : patient_until_(steady_clock::now() + patience), socket_(socket) {
    const int on = 1;
    setsockopt(socket_, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
}

Connection::~Connection() {
    ::close(socket_);
}

std::deque<Frame> Connection::receive() {
    char buffer[16384];
    const ssize_t size = recv(socket_, buffer, sizeof buffer, MSG_DONTWAIT);
    // Zero bytes mean that the client has ended the stream. Whole frames already in the buffer are
    // still returned.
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
        // For a frame of 20 bytes, 10 go out and then the connection ends.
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
    // Reached only with an empty buffer, so a goodbye has gone to the system in full.
    if (last_) closed_ = true;
}

void Connection::closeWhenSent() {
    last_ = true;
    // Replaces the unlimited time of a welcomed client, who could otherwise stay for ever by not
    // reading.
    patient_until_ = steady_clock::now() + patience;
    flush();
}

}  // namespace localserver
