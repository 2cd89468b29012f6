#pragma once

#include <chrono>
#include <deque>
#include <string>

#include "localserver/game/frame.h"

namespace localserver {

/// One client's socket. It never waits: what cannot be sent yet is kept. It ends after some seconds unless he is
/// welcome.
class Connection {
  public:
    explicit Connection(int socket);
    ~Connection();
    Connection(const Connection&) = delete;
    Connection& operator=(const Connection&) = delete;

    int socket() const { return socket_; }
    bool hasUnsent() const { return !unsent_.empty(); }
    bool closed() const { return closed_ || std::chrono::steady_clock::now() > patient_until_; }
    /// It is known who he is, and he may stay.
    void welcome() { patient_until_ = std::chrono::steady_clock::time_point::max(); }
    bool strange() const { return patient_until_ != std::chrono::steady_clock::time_point::max(); }
    /// Nothing more is said to him, so nothing that he asks matters.
    bool leaving() const { return last_ || closed(); }

    /// Whole frames that arrived. Closes at the end of the stream and when something else than frames comes.
    std::deque<Frame> receive();
    void send(const std::string& bytes);
    void flush();
    /// Goodbye, after everything was sent.
    void closeWhenSent();
    void close() { closed_ = true; }

    std::int64_t uid = 0;  // 0 until the handshake
    std::string device;
    std::uint64_t shaken_at = 0;  // by the client's clock
    std::deque<Frame> early;      // came before the handshake

    /// For tests: frames that are dealt with later, and whether the next one that goes out ends in its middle.
    struct Late {
        std::int64_t due;
        Frame frame;
    };
    std::deque<Late> late;
    bool cut_next = false;

  private:
    std::chrono::steady_clock::time_point patient_until_;
    int socket_;
    std::string received_, unsent_;
    bool last_ = false;
    bool closed_ = false;
};

}  // namespace localserver
