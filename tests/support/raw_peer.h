/*
 * Listens on a loopback port and lets a test see and send the exact bytes of one client at a time.
 * The sockets do not block: accept() and frame() return at once when nothing has come, so tests
 * call them repeatedly.
 */
#pragma once

#include <arpa/inet.h>
#include <fcntl.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>

#include "net/socket/socket_packger.h"

/// The game server's end of the line, byte by byte.
class RawPeer {
  public:
    RawPeer() {
        listener_ = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK, 0);
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t size = sizeof address;
        // The port is still 0 here, which lets the system choose a free one; getsockname then
        // tells which.
        if (bind(listener_, reinterpret_cast<sockaddr*>(&address), size) != 0 || ::listen(listener_, 8) != 0)
            throw std::runtime_error("no port to listen on");
        getsockname(listener_, reinterpret_cast<sockaddr*>(&address), &size);
        port_ = ntohs(address.sin_port);
    }
    ~RawPeer() {
        hangUp();
        close(listener_);
    }
    RawPeer(const RawPeer&) = delete;
    RawPeer& operator=(const RawPeer&) = delete;

    int port() const { return port_; }

    /// Takes the newest client, if there is one.
    bool accept() {
        const int client = accept4(listener_, nullptr, nullptr, SOCK_NONBLOCK);
        if (client < 0) return false;
        // The old client goes only once a new one is there, and his unread bytes go with him.
        hangUp();
        client_ = client;
        return true;
    }
    /// There is no client, or he has hung up.
    bool alone() const {
        char byte;
        // Peeking leaves the byte for frame(). A result of 0 is the other side's orderly end; -1,
        // as when nothing waits, counts as still connected. Bytes not yet read hide a hang-up
        // until frame() has taken them.
        return client_ < 0 || recv(client_, &byte, 1, MSG_PEEK) == 0;
    }
    void hangUp() {
        if (client_ >= 0) close(client_);
        client_ = -1;
        received_.clear();
    }

    /// Ends the connection with an error instead of a goodbye.
    void reset() {
        // Lingering for 0 seconds makes close() drop unsent data and send a reset.
        const linger atOnce{1, 0};
        setsockopt(client_, SOL_SOCKET, SO_LINGER, &atOnce, sizeof atOnce);
        hangUp();
    }

    void send(std::string_view bytes) {
        while (!bytes.empty()) {
            const ssize_t sent = ::send(client_, bytes.data(), bytes.size(), MSG_NOSIGNAL);
            if (sent > 0) bytes.remove_prefix(static_cast<std::size_t>(sent));
        }
    }
    /// The next whole frame, if it has come.
    std::optional<std::string> frame() {
        char bytes[65536];
        for (ssize_t size; (size = recv(client_, bytes, sizeof bytes, 0)) > 0;)
            received_.append(bytes, static_cast<std::size_t>(size));
        if (received_.size() < 2) return {};
        // The first two bytes hold the length, high byte first, and it counts them too: 1 and 4
        // mean 260 bytes in all. Without the casts, bytes from 128 up could turn negative.
        const std::size_t length =
            std::size_t{static_cast<unsigned char>(received_[0])} << 8 | static_cast<unsigned char>(received_[1]);
        if (received_.size() < length) return {};
        std::string frame = received_.substr(0, length);
        // What follows stays for the next call, as one read may bring several frames or part of
        // one.
        received_.erase(0, length);
        return frame;
    }

  private:
    int listener_ = -1, client_ = -1, port_ = 0;
    std::string received_;
};
