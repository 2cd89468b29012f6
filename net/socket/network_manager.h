#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>

#include "core/hub/frame_hub.h"
#include "net/socket/socket_client.h"
#include "protocol/common/game_common.pb.h"
#include "protocol/socket/handshake.pb.h"

namespace HotFixProject::Manager {

/// The one session with the game server. Once begun it keeps itself alive: it shakes hands, sends heartbeats, and when
/// the connection is lost it signs in and connects again until that succeeds. Main thread only.
class NetworkManager {
  public:
    using Message = std::shared_ptr<google::protobuf::Message>;
    /// The reply, or none when its frame carried no message.
    using Callback = std::function<void(const Message& reply)>;

    /// Begins the session, or begins it anew.
    static void Init();
    /// Ends it for good.
    static void Clear();
    /// The same, and forgets what was queued and who waits for a reply.
    static void OnDestroy();
    /// Drops the connection, which is then restored like any lost one.
    static void Close();

    /// Sends a request once connected. A message must not change any more. Before Init nothing is sent.
    static void SendMessage(Common::Cmd cmd, Message message, Callback callback = {});
    /// The same for a callback that waits for one type of reply and gets none instead of any other.
    template <class Reply>
    static void SendMessage(Common::Cmd cmd, Message message,
                            std::function<void(const std::shared_ptr<Reply>& reply)> callback) {
        SendMessage(cmd, std::move(message), Callback([callback = std::move(callback)](const auto& reply) {
                        callback(std::dynamic_pointer_cast<Reply>(reply));
                    }));
    }
    /// Sends a message of the running match; answers come as pushes.
    static void SendGameMsg(GameCommon::Match3SEL cmd, Message message);

    /// Files a listener for a command beside those that are there. Pushes go through PushRoutes; nothing calls these.
    static void AddListener(Common::Cmd cmd, const engine::Key& key, Callback listener);
    static void RemoveListener(Common::Cmd cmd, const engine::Key& key);
    /// Replaces the callback of a request that still waits for its reply.
    static void AddCallback(std::uint32_t seq, Callback callback);
    static void ClearCallback();
    /// Also when there is no session.
    static bool IsDisconnect() { return !_instance || _instance->socket_.IsDisconnect(); }

    static Proto::Handshake::C2SHandshakeReq handshake(double unixSeconds, std::uint32_t random);

    const engine::Identity& identity() const { return timers_.identity(); }

  private:
    void connect();
    void onConnect(bool success);
    void OnInit();
    void onDisconnect();
    void reconnect();
    void onReconnect(bool success);
    void startTicks();
    void stopTicks();
    void Update();
    void handle(const SocketPackger& frame);
    void Interval();
    void SendMsg(Common::Cmd cmd, Message message, Callback callback);

    static inline std::unique_ptr<NetworkManager> _instance;
    static inline std::map<Common::Cmd, std::map<engine::Key, Callback>> serverListeners_;

    nyFramework::Timers timers_;
    Frames toSendBuffers_, receiveBuffers_;
    /// By the sequence number of their request; those that nobody answers stay.
    std::map<std::uint32_t, Callback> serverCallbacks_;
    bool isHandShake_ = false;
    /// Ticks since the last heartbeat was answered.
    int heartCount_ = 0;
    SocketClient socket_{toSendBuffers_, receiveBuffers_};
};

}  // namespace HotFixProject::Manager
