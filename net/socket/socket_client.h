#pragma once

#include <functional>
#include <memory>
#include <string>

#include "core/hub/frame_hub.h"
#include "net/socket/socket_packger.h"
#include "net/socket/tcp_stream.h"

/// The connection to the game server: writes the frames that wait and reads what has arrived, once a frame. Knows
/// nothing of handshakes and reconnecting; its owner does that.
class SocketClient {
  public:
    enum class NetState { None, ToConnect, Connected, ToDisconnect, DisConnected, ToReconnect };

    /// The configured server.
    static inline std::string IP;
    static inline int Port = 0;

    /// The queues belong to the owner: frames to write, and those that have arrived.
    SocketClient(Frames& toSend, Frames& received) : toSend_(toSend), received_(received) {}
    ~SocketClient();
    SocketClient(const SocketClient&) = delete;
    SocketClient& operator=(const SocketClient&) = delete;

    /// Ends what went before. An empty host or no port mean the configured server.
    void ConnectServer(const std::string& host = "", int port = -1);
    /// Ends the connection, or the attempt at one; the callbacks stay.
    void Close();
    /// Ends it for good.
    void Clear();
    /// The owner goes: closes, and drops what has come of the next frame.
    void OnRemove();
    /// Logs what has come of the next frame.
    void PrintBytes() const;
    /// Closes and reports the loss.
    void OnDisconnected();
    bool IsDisconnect() const { return !stream_; }

    /// One step of the poll. Throws when the connection is broken or the server talks nonsense.
    void NetStart();

    std::function<void(bool success)> onConnect, onReconnect;
    std::function<void()> onDisConnect;
    NetState State = NetState::None;

    const engine::Identity& identity() const { return timers_.identity(); }

  private:
    struct Attempt;

    void cancelAttempt();
    void onConnected(const TcpConnect& result, const Attempt& attempt);
    void poll();
    void write(const SocketPackger& frame);
    void read();
    void takeFrames();

    nyFramework::Timers timers_;
    Frames &toSend_, &received_;
    std::shared_ptr<Attempt> attempt_;
    std::shared_ptr<TcpStream> stream_;
    /// Received bytes that are no whole frame yet.
    std::string buffer_;
    std::string host_;
    int port_ = 0;
};
