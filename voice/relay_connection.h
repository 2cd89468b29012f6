#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <string>

#include "net/socket/tcp_stream.h"
#include "protocol/social/voice.pb.h"

namespace voice {

/// The connection to the voices' server. Sending never waits, and may go on while another thread waits for what comes.
class RelayConnection {
  public:
    /// Takes its time. None when nobody answers.
    static std::unique_ptr<RelayConnection> open(const std::string& host, int port, const std::atomic<bool>& cancelled);

    explicit RelayConnection(std::shared_ptr<TcpStream> stream) : stream_(std::move(stream)) {}

    /// Throws when the connection is broken, as the next two do.
    void send(const Voice::ToServer& message);
    void flush() { stream_->flush(); }
    /// Hands over what has arrived.
    void receive(const std::function<void(const Voice::ToClient&)>& take);
    /// Waits so long at most until something comes. False when the server has closed it.
    bool wait(int milliseconds) const { return stream_->wait(milliseconds); }

  private:
    std::shared_ptr<TcpStream> stream_;
    std::string received_;
};

}  // namespace voice
