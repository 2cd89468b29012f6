/*
 * Drives the game-server session from timers and socket callbacks. Init creates the single
 * instance and connects; success starts two ticks, one that hands received frames to callbacks and
 * push handlers, and one that sends the handshake and heartbeats. Requests wait in toSendBuffers_
 * and replies in receiveBuffers_, both shared with socket_, and the sequence number joins a reply
 * to its callback. A lost connection stops the ticks and starts an interval that signs in and
 * reconnects. socket_.State tells a first connection from a restored one.
 */
#include "net/socket/network_manager.h"

#include <chrono>
#include <cmath>

#include "core/hub/frame_hub.h"
#include "core/hub/part_mgr.h"
#include "core/resources/app_const.h"
#include "core/resources/build_info.h"
#include "core/startup/app_link.h"
#include "core/tools/guard.h"
#include "core/tools/loger.h"
#include "engine/base/clock.h"
#include "net/socket/cmd_to_proto.h"
#include "net/socket/message_log.h"
#include "net/socket/session_link.h"
#include "protocol/social/msg.pb.h"
#include "protocol/socket/sys_notify.pb.h"

using nyFramework::ny_update;

namespace HotFixProject::Manager {
namespace {

// Spreads a backlog over several updates: 25 waiting frames take three, with 10, 10 and 5.
constexpr int framesAtOnce = 10;
constexpr float heartbeatSeconds = 3, connectRetrySeconds = 2, reconnectSeconds = 10;
// Unanswered heartbeats go out at counts 1 and 2; the tick that reaches 3 closes the connection
// instead of sending another.
constexpr int silentTicksUntilClose = 3;
constexpr const char* reconnectKey = "netReconnect";

using NetState = SocketClient::NetState;

std::string server() {
    return SocketClient::IP + ":" + std::to_string(SocketClient::Port);
}

double unixSeconds() {
    return std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count();
}

}  // namespace

void NetworkManager::Init() {
    if (!_instance) _instance = std::make_unique<NetworkManager>();
    _instance->connect();
}

// The socket drops its callbacks and reports nothing, so no reconnect begins. A reconnect interval
// that still runs finds the state None at its next tick and removes itself.
void NetworkManager::Clear() {
    if (!_instance) return;
    _instance->socket_.Clear();
    _instance->stopTicks();
    ny_update::ClearLater(*_instance);
}

void NetworkManager::OnDestroy() {
    Clear();
    // This interval hangs on a string key, not on the session, and its lambda holds the session's
    // pointer, so it must go before the instance does.
    ny_update::RemoveInterval(reconnectKey);
    _instance.reset();
    engine::log(engine::LogLevel::Debug, "~NetworkManager was destroy");
}

void NetworkManager::Close() {
    if (_instance) _instance->socket_.OnDisconnected();
}

void NetworkManager::AddListener(Common::Cmd cmd, const engine::Key& key, Callback listener) {
    serverListeners_[cmd][key] = std::move(listener);
}

void NetworkManager::RemoveListener(Common::Cmd cmd, const engine::Key& key) {
    if (const auto filed = serverListeners_.find(cmd); filed != serverListeners_.end()) filed->second.erase(key);
}

void NetworkManager::AddCallback(std::uint32_t seq, Callback callback) {
    if (!_instance) return;
    // A number that is unknown or already answered is ignored. A request sent without a callback
    // has an entry too, so it can be given one here.
    if (const auto waiting = _instance->serverCallbacks_.find(seq); waiting != _instance->serverCallbacks_.end())
        waiting->second = std::move(callback);
}

void NetworkManager::ClearCallback() {
    if (_instance) _instance->serverCallbacks_.clear();
}

// --- connecting ---

void NetworkManager::connect() {
    // A retry that is still pending would otherwise connect a second time.
    ny_update::ClearLater(*this);
    if (socket_.State == NetState::Connected) socket_.Close();
    socket_.onConnect = [this](bool success) { onConnect(success); };
    socket_.onReconnect = [this](bool success) { onReconnect(success); };
    socket_.onDisConnect = [this] { onDisconnect(); };
    // Any state but ToReconnect makes the socket report a finished attempt to onConnect. The
    // queues are left alone, so requests made before the first connection still go out.
    socket_.State = NetState::ToConnect;
    socket_.ConnectServer();
}

void NetworkManager::onConnect(bool success) {
    if (success) {
        Loger::Debug("连接成功: " + server());
        isHandShake_ = false;
        OnInit();
    } else {
        Loger::Error("连接失败: " + server());
        ny_update::doLater(
            *this, [this] { connect(); }, connectRetrySeconds);
    }
    AppLink::instance().loading(!success);
}

void NetworkManager::OnInit() {
    Loger::Debug("========= 初始化网络重连机制");
    startTicks();
}

void NetworkManager::startTicks() {
    ny_update::doUpdate(*this, [this](float) { Update(); });
    ny_update::doInterval(
        *this, [this](int) { Interval(); }, heartbeatSeconds);
}

void NetworkManager::stopTicks() {
    ny_update::RemoveInterval(*this);
    ny_update::RemoveUpdate(*this);
}

void NetworkManager::onDisconnect() {
    stopTicks();
    // In this state the interval is running already.
    if (socket_.State == NetState::ToReconnect) return;
    socket_.State = NetState::ToReconnect;
    ny_update::doInterval(
        reconnectKey, [this](int) { reconnect(); }, reconnectSeconds);
}

// Runs at every tick until the state leaves ToReconnect, so NET_DISCONNECT is raised again with
// each attempt and its listeners must bear repeats.
void NetworkManager::reconnect() {
    if (socket_.State != NetState::ToReconnect) {
        ny_update::RemoveInterval(reconnectKey);
        AppLink::instance().loading(false);
        return;
    }
    Loger::Debug("======== 重连 ==========");
    PartMgr::Event(PartEvent::NET_DISCONNECT);
    AppLink::instance().loading(true);
    // The sign-in may finish after the session was destroyed, replaced or reconnected, so the
    // lambda captures nothing and looks up the instance and its state afresh.
    SessionLink::instance().SignIn([](bool success) {
        if (success && _instance && _instance->socket_.State == NetState::ToReconnect)
            _instance->socket_.ConnectServer();
    });
}

void NetworkManager::onReconnect(bool success) {
    // After a failure the interval is still there, and its next tick tries again.
    if (!success) return;
    Loger::Debug("======== 清理网络缓存 =============");
    ny_update::RemoveInterval(reconnectKey);
    // What was queued for or from the old connection is dropped, unsent requests included. Their
    // callbacks stay filed and are not told.
    receiveBuffers_.clear();
    toSendBuffers_.clear();
    isHandShake_ = false;
    startTicks();
    if (!AppLink::instance().isInit) return;
    AppLink::instance().onSignSuc();
    PartMgr::Event(PartEvent::NET_RECONNECT);
}

// --- while connected ---

void NetworkManager::Update() {
    // A handler may destroy the session.
    for (int i = 0; i < framesAtOnce && _instance.get() == this && !receiveBuffers_.empty(); i++) {
        // Moved out and popped first, because a handler may destroy the session, and the queue
        // with it, while the frame is in use.
        const SocketPackger frame = std::move(receiveBuffers_.front());
        receiveBuffers_.pop_front();
        guarded("frame", std::to_string(frame.command), [&] { handle(frame); });
    }
}

void NetworkManager::handle(const SocketPackger& frame) {
    // Taking the entry out before the call lets the callback send requests of its own. Afterwards
    // only the frame is used, which belongs to Update, since the callback may have ended the
    // session.
    if (const auto filed = serverCallbacks_.extract(frame.seq); filed && filed.mapped()) filed.mapped()(frame.proto);

    // A frame that answered a request still passes through here, so a reply can reach both its
    // callback and a push handler.
    switch (frame.command) {
        case Common::KSysNotify:
            return CmdToProto::S2CSysNotify(dynamic_cast<const Proto::SysNotify::S2CSysNotify&>(*frame.proto));
        case Common::KEventsNotify:
            return CmdToProto::ReciveChatInfo(std::dynamic_pointer_cast<Proto::Msg::Msg>(frame.proto));
        case Common::KRoomSrvRsp:
        case Common::KRoomSrvNty:
            return CmdToProto::SendToGame(dynamic_cast<const GameCommon::GameSrvMessage&>(*frame.proto));
        default:
            return;
    }
}

void NetworkManager::Interval() {
    // The first tick after each connection queues the handshake just ahead of its heartbeat.
    if (!isHandShake_) {
        heartCount_ = 0;
        isHandShake_ = true;
        const auto random = static_cast<std::uint32_t>(engine::visualRandomInt(0, 100));
        SendMsg(Common::KHandshakeReq,
                std::make_shared<Proto::Handshake::C2SHandshakeReq>(handshake(unixSeconds(), random)), {});
    }
    heartCount_++;
    if (heartCount_ >= silentTicksUntilClose) {
        Loger::Debug("心跳检测超过3次，重连");
        heartCount_ = 0;
        // This ends in onDisconnect, which removes this tick and starts the reconnect interval.
        return Close();
    }
    if (heartCount_ == silentTicksUntilClose - 1) AppLink::instance().loading(true);
    // The reply carries no message; its arrival alone resets the count.
    SendMsg(Common::KHeartbeatReport, nullptr, [this](const auto&) {
        heartCount_ = 0;
        AppLink::instance().loading(false);
    });
}

Proto::Handshake::C2SHandshakeReq NetworkManager::handshake(double unixSeconds, std::uint32_t random) {
    const SessionLink::User& user = SessionLink::instance().user;
    Proto::Handshake::C2SHandshakeReq request;
    request.set_token(user.tcpToken);
    request.set_random(random);
    // Rounds to whole seconds and only then makes milliseconds of them, in 64 bits: 1700000000.6
    // becomes 1700000001000.
    request.set_timestamp(static_cast<std::uint64_t>(std::nearbyint(unixSeconds)) * 1000);
    request.set_device_id(AppConst::deviceID());
    request.set_device_token(user.accessToken);
    request.set_app_version(AppConst::appVersion());
    request.set_lang(AppConst::lang());
    request.set_os(AppConst::OS());
    request.set_locale(AConst::Locale);
    request.set_tz(AConst::TZ);
    request.set_version_code(AConst::gVersion);
    return request;
}

// --- sending ---

void NetworkManager::SendMessage(Common::Cmd cmd, Message message, Callback callback) {
    if (_instance) _instance->SendMsg(cmd, std::move(message), std::move(callback));
}

void NetworkManager::SendMsg(Common::Cmd cmd, Message message, Callback callback) {
    SocketPackger frame(cmd, std::move(message));
    // Filed before the frame is moved into the queue, and even when the callback is empty.
    serverCallbacks_[frame.seq] = std::move(callback);
    toSendBuffers_.push_back(std::move(frame));
}

// A match command travels inside a KRoomSrvReq frame: the inner frame's bytes become the
// envelope's data, and the room is set only when the player is in one.
void NetworkManager::SendGameMsg(GameCommon::Match3SEL cmd, Message message) {
    // The inner frame only encodes, but it takes a number like every other.
    const SocketPackger inner(static_cast<std::uint32_t>(cmd), message);
    const auto envelope = std::make_shared<GameCommon::GameSrvMessage>();
    envelope->set_cmd(cmd);
    if (const auto room = SessionLink::instance().room()) *envelope->mutable_room_session() = *room;
    envelope->set_data(inner.message);
    SendMessage(Common::KRoomSrvReq, envelope);
    logMessage("[NET][GREQ]" + CmdToProto::nameOf<GameCommon::Match3SEL>(cmd), message.get());
}

}  // namespace HotFixProject::Manager
