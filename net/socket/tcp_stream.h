#pragma once

#include <atomic>
#include <memory>
#include <span>
#include <string>
#include <string_view>

/// A plain TCP connection that never makes its owner wait.
class TcpStream {
  public:
    /// Takes the socket over.
    explicit TcpStream(int socket) : socket_(socket) {}
    ~TcpStream();
    TcpStream(const TcpStream&) = delete;
    TcpStream& operator=(const TcpStream&) = delete;

    /// Bytes that the system doesn't take now wait for the next call of either. Both throw when the connection is
    /// broken.
    void write(std::string_view bytes) {
        unsent_ += bytes;
        flush();
    }
    void flush();
    /// Returns how much it has read: 0 when nothing is there, and after the peer has said its last word.
    std::size_t read(std::span<char> space);
    /// Waits until something can be read, but no longer than that. False when the peer has said its last word; what
    /// came before is still there.
    bool wait(int milliseconds) const;
    /// Counts the connection as broken when the peer's system is silent for so long. Who only listens would never know.
    void giveUpAfter(int seconds) const;

  private:
    int socket_;
    std::string unsent_;
};

struct TcpConnect {
    /// None when nobody could be reached.
    std::shared_ptr<TcpStream> stream;
    /// False when the attempt could not even begin, for want of an address.
    bool begun = false;
    std::string error;
};

/// Blocks until the host's first address has answered or refused; ends early once `cancelled` is set.
TcpConnect connectTcp(const std::string& host, int port, const std::atomic<bool>& cancelled);
