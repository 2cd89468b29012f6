/*
 * Holds one TCP connection and moves frames between it and two queues, toSend_ and received_.
 * ConnectServer leaves the slow part to a detached thread, whose result comes back through an
 * update to onConnected. Once there is a stream, poll runs with the updates: it writes the queue,
 * reads once and cuts the bytes in buffer_ into frames. An exception there ends the connection and
 * is reported through onDisConnect. Cancelling attempt_ makes a late result go unheard.
 */
#include "net/socket/socket_client.h"

#include <fmt/format.h>

#include <array>
#include <atomic>
#include <stdexcept>
#include <thread>

#include "core/hub/frame_hub.h"
#include "core/tools/guard.h"
#include "core/tools/loger.h"
#include "core/tools/message_dump.h"

using nyFramework::ny_update;

namespace {

// One poll reads at most this much; the rest waits for the next update.
constexpr std::size_t MAX_READ = 8192;

const char* nameOf(SocketClient::NetState state) {
    // Indexed by the state's value, so the names must keep the order of NetState.
    static constexpr const char* names[] = {"None",         "ToConnect",    "Connected",
                                            "ToDisconnect", "DisConnected", "ToReconnect"};
    return names[static_cast<int>(state)];
}

/// Runs a copy, because a callback may replace itself.
template <class... Arguments>
void report(std::function<void(Arguments...)> callback, Arguments... arguments) {
    if (callback) callback(arguments...);
}

}  // namespace

/// Lets a result find out whether anybody still waits for it.
struct SocketClient::Attempt {
    // Atomic because the connecting thread reads it while the client may set it.
    std::atomic<bool> cancelled = false;
    engine::Identity id;
    const engine::Identity& identity() const { return id; }
};

SocketClient::~SocketClient() {
    // The detached thread can't be joined; the flag keeps its result from touching this object
    // afterwards.
    cancelAttempt();
}

// --- connecting ---

void SocketClient::ConnectServer(const std::string& host, int port) {
    if (stream_ || attempt_) Loger::Debug("========== 关闭socket1");
    stream_.reset();
    cancelAttempt();
    // An empty host or a port that isn't positive falls back to the shared IP and Port.
    host_ = host.empty() ? IP : host;
    port_ = port > 0 ? port : Port;

    attempt_ = std::make_shared<Attempt>();
    // Finding the host and reaching it take their time. The thread only hands the result over; by then this client may
    // have given the attempt up, or be gone itself.
    std::thread([this, attempt = attempt_, host = host_, port = port_] {
        const TcpConnect result = connectTcp(host, port, attempt->cancelled);
        // Hangs on the attempt's own identity and shares its ownership, so it doesn't depend on
        // this client being alive. It removes itself on its first run.
        ny_update::doUpdate(*attempt, [=, this](float) {
            ny_update::RemoveUpdate(*attempt);
            if (!attempt->cancelled) onConnected(result, *attempt);
        });
    }).detach();
}

void SocketClient::cancelAttempt() {
    if (attempt_) attempt_->cancelled = true;
    attempt_.reset();
}

void SocketClient::onConnected(const TcpConnect& result, const Attempt& attempt) {
    // Whoever hears the result may end this client, or connect it elsewhere: the attempt is cancelled then.
    if (!result.begun) {
        report(onConnect, false);
        if (!attempt.cancelled) Close();
        Loger::Error(result.error);
        return;
    }
    Loger::Debug("OnConnect");
    // Must be read before State becomes Connected below. When an attempt yields no stream, State
    // stays ToReconnect, so the next one counts as a reconnect too.
    const bool again = State == NetState::ToReconnect;
    if (again) Loger::Debug((result.stream ? "重连成功：" : "重连失败：") + IP + ":" + std::to_string(Port));
    if (result.stream) {
        // Half a frame from the old connection would garble the first one of the new.
        buffer_.clear();
        stream_ = result.stream;
        State = NetState::Connected;
    }
    report(again ? onReconnect : onConnect, result.stream != nullptr);
    // The caller's pointer keeps the attempt alive, whereas this client may be gone, so the flag
    // is checked before any member is used.
    if (attempt.cancelled) return;
    attempt_.reset();
    if (result.stream) ny_update::doUpdate(*this, [this](float) { poll(); });
}

// --- the poll ---

void SocketClient::poll() {
    try {
        NetStart();
    } catch (const std::exception& error) {
        Loger::Error(std::string("[网络错误]") + error.what());
        State = NetState::DisConnected;
    }
    if (State != NetState::DisConnected) return;
    engine::log(engine::LogLevel::Warning, "断开连接");
    ny_update::RemoveUpdate(*this);
    buffer_.clear();
    // Comes last, because the callback may destroy this client.
    OnDisconnected();
}

void SocketClient::NetStart() {
    if (State != NetState::Connected) {
        Loger::Error(std::string("NetStart error: ") + nameOf(State));
        return;
    }
    if (stream_) stream_->flush();
    while (!toSend_.empty()) {
        // Taken off before writing: if the write throws, this frame is lost and the later ones
        // stay queued.
        const SocketPackger frame = std::move(toSend_.front());
        toSend_.pop_front();
        write(frame);
    }
    if (stream_) read();
}

void SocketClient::write(const SocketPackger& frame) {
    if (!stream_) {
        Loger::Error("client.connected----->>false ip:" + host_ + " port:" + std::to_string(port_));
        return;
    }
    if (Loger::isDebug) {
        Loger::Debug("[NET][REQ(" + std::to_string(frame.seq) + ")] >>>> " + frame.commandName());
        if (frame.proto) Loger::Debug(AUtils::PrintInfo(frame.proto.get()));
    }
    stream_->write(frame.encode());
}

void SocketClient::read() {
    std::array<char, MAX_READ> bytes;
    const std::size_t size = stream_->read(bytes);
    if (size == 0) return;
    buffer_.append(bytes.data(), size);
    takeFrames();
}

// Each cut moves rest past one whole frame. With frames of 40 and 35 bytes in a buffer of 100,
// rest ends with 25 and the first 75 are erased. The erasing waits until after the loop, because
// rest points into the buffer.
void SocketClient::takeFrames() {
    std::string_view rest = buffer_;
    while (const auto bytes = SocketPackger::cutFrom(rest)) {
        const SocketPackger& frame = received_.emplace_back(*bytes);
        if (!Loger::isDebug) continue;
        Loger::Debug("[NET][RESP(" + std::to_string(frame.seq) + ")] <<<< " + frame.commandName());
        if (frame.proto && frame.command != Common::KRoomSrvNty) Loger::Debug(AUtils::PrintInfo(frame.proto.get()));
    }
    buffer_.erase(0, buffer_.size() - rest.size());
}

// --- closing ---

void SocketClient::Close() {
    Loger::Error("Socket 关闭");
    cancelAttempt();
    ny_update::RemoveUpdate(*this);
    // Without a stream State is left alone, so a client in ToReconnect stays there.
    if (!stream_) return;
    Loger::Debug("========== 关闭socket2");
    stream_.reset();
    State = NetState::DisConnected;
}

void SocketClient::OnRemove() {
    Close();
    buffer_.clear();
}

void SocketClient::PrintBytes() const {
    std::string text;
    for (const char byte : buffer_) text += fmt::format("{:02X}", static_cast<std::uint8_t>(byte));
    Loger::Debug(text);
}

void SocketClient::Clear() {
    Loger::Error("========= Socket Clear ==============");
    // Emptied first, so that nobody hears of this close, unlike one through OnDisconnected.
    onConnect = nullptr;
    onDisConnect = nullptr;
    onReconnect = nullptr;
    cancelAttempt();
    ny_update::RemoveUpdate(*this);
    if (stream_) Loger::Debug("========== 关闭socket");
    stream_.reset();
    State = NetState::None;
}

void SocketClient::OnDisconnected() {
    Close();
    report(onDisConnect);
}
