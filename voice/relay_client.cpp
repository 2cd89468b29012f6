/*
 * Turns the main thread's wishes into a running connection and open sound devices. Rooms and
 * streams are written into `wanted_` under the lock; the thread compares that with what it has and
 * opens, closes or greets until both agree. Sound goes from the microphone's callback through the
 * encoder to the server, and from the server into the played voices, which the speaker's callback
 * mixes. News for the game is posted to a mailbox with the number of the visit, so that what
 * belongs to a left room is dropped on arrival.
 */
#include "voice/relay_client.h"

#include <algorithm>
#include <chrono>
#include <utility>

#include "core/tools/guard.h"
#include "core/tools/loger.h"
#include "engine/base/clock.h"
#include "engine/scene/world.h"

namespace voice {
namespace {

/// How long the thread waits for the server before it looks whether something else is wanted.
constexpr int TurnMilliseconds = 20;
// Counted from the end of an attempt or from a loss; a new visit does not wait for it.
constexpr double RetrySeconds = 1;

User userOf(const Voice::User& user) {
    return {user.id(), user.name()};
}

Message messageOf(const Voice::Text& text) {
    return {text.text(), text.id(), text.sent(), userOf(text.sender())};
}

Voice::ToServer playing(const std::string& stream, bool on) {
    Voice::ToServer message;
    message.mutable_play()->set_stream(stream);
    message.mutable_play()->set_on(on);
    return message;
}

}  // namespace

RelayClient::RelayClient(std::function<RelayAccess()> access, Headset headset)
    : access_(std::move(access)), headset_(std::move(headset)) {}

// The join must come before the members go, since the thread uses nearly all of them. The devices
// are declared after the encoder, the lock and the wishes, so they close first and their callbacks
// never meet a destroyed member.
RelayClient::~RelayClient() {
    {
        // Else the thread may look before it is said and sleep after it was told.
        const std::lock_guard lock(lock_);
        stopping_ = true;
    }
    changed_.notify_all();
    if (thread_.joinable()) thread_.join();
}

// --- what the main thread wants --------------------------------------------------------------------------------------

void RelayClient::setNotifications(Notifications notifications) {
    // Needs no lock: notices look the notifications up on the main thread when they are delivered,
    // so a new set also serves those already on their way.
    listener_->notifications = std::move(notifications);
}

void RelayClient::startSpectra(int milliseconds) {
    const std::lock_guard lock(lock_);
    // 100 becomes 0.1 seconds; 0 or less switches the measuring off.
    spectraSeconds_ = milliseconds / 1000.;
}

// What is published and played stays as it was, so going straight from one room to another takes
// the streams along; `logoutRooms` is what forgets them. The thread starts with the first login,
// after `want` has set the mailbox that `post` relies on, and serves all later rooms.
void RelayClient::loginRoom(const std::string& room, const User& user, const RoomSettings&) {
    RelayAccess relay = access_();
    Voice::Login login;
    login.set_room(room);
    login.mutable_user()->set_id(user.id);
    login.mutable_user()->set_name(user.name);
    login.set_token(relay.token);
    want(login, std::move(relay));
    if (!thread_.joinable()) thread_ = std::thread([this] { run(); });
}

void RelayClient::logoutRooms() {
    // An empty login has an empty room, which makes the thread close the devices and the
    // connection.
    want({}, {});
    const std::lock_guard lock(lock_);
    wanted_.published.clear();
    wanted_.played.clear();
}

void RelayClient::want(const Voice::Login& login, RelayAccess relay) {
    // Each login and logout gets a new number, even for the same room. Raising the listener's
    // number at once makes notices still in the mailbox stale, before the thread has noticed
    // anything.
    const int visit = ++listener_->visit;
    const std::lock_guard lock(lock_);
    wanted_.visit = visit;
    wanted_.login = login;
    wanted_.relay = std::move(relay);
    mailbox_ = engine::World::instance().mailbox();
    own_ = {};
    // Also clears `posted`. The notice that would have done it belongs to the old visit and will
    // be dropped, so without this no loudness would be reported again.
    measured_ = {};
    changed_.notify_all();
}

/// What proves who the player is may have changed since the login.
void RelayClient::renewAccess() {
    // Asked before the lock is taken, so that the voices need not wait for the answer. The visit
    // stays the same: the thread just finds the new token at its next attempt.
    RelayAccess relay = access_();
    const std::lock_guard lock(lock_);
    wanted_.login.set_token(relay.token);
    wanted_.relay = std::move(relay);
}

void RelayClient::startPublishing(const std::string& stream) {
    const std::lock_guard lock(lock_);
    // The wish is stored even when nothing can be sent, and `greet` makes up for it later. The
    // same stream twice is sent once; an empty name ends the publishing.
    if (std::exchange(wanted_.published, stream) == stream) return;
    Voice::ToServer message;
    message.set_publish(stream);
    send(message);
}

void RelayClient::startPlaying(const std::string& stream) {
    const std::lock_guard lock(lock_);
    // A stream that is already played keeps its waiting samples and its volume, and the server is
    // not asked again.
    if (wanted_.played.try_emplace(stream).second) send(playing(stream, true));
}

void RelayClient::setPlayVolume(const std::string& stream, int volume) {
    const std::lock_guard lock(lock_);
    const auto voice = wanted_.played.find(stream);
    // 50 gives 0.5, 150 gives 1.5 and -10 gives 0. A stream that is not played is ignored, so
    // `startPlaying` has to come first.
    if (voice != wanted_.played.end()) voice->second.volume = static_cast<float>(std::max(volume, 0)) / 100;
}

void RelayClient::stopPlaying(const std::string& stream) {
    const std::lock_guard lock(lock_);
    if (wanted_.played.erase(stream)) send(playing(stream, false));
}

void RelayClient::sendBarrage(const std::string& room, const std::string& text) {
    const std::lock_guard lock(lock_);
    Voice::ToServer message;
    message.set_barrage(text);
    // A barrage is not kept: without a connection it is lost, and `greet` does not repeat it.
    if (room == wanted_.login.room()) send(message);
}

void RelayClient::send(const Voice::ToServer& message) {
    // The thread finds a broken connection by itself, and that it is still the last room's.
    if (connection_ && visit_ == wanted_.visit)
        guarded("voices", wanted_.login.room(), [&] { connection_->send(message); });
}

// --- the thread ------------------------------------------------------------------------------------------------------

void RelayClient::run() {
    while (!stopping_) {
        settleDevices();
        settleConnection();
        listen();
        measure();
    }
}

/// Opening one takes its time, and closing one waits for its function, which wants the lock.
void RelayClient::settleDevices() {
    // The lock is held just long enough to copy the wishes into two flags.
    std::unique_lock lock(lock_);
    const bool inRoom = !wanted_.login.room().empty();
    const bool speaks = inRoom && !wanted_.published.empty(), hears = inRoom && !wanted_.played.empty();
    lock.unlock();
    if (!speaks) microphone_.reset();
    if (!hears) speaker_.reset();
    if (speaks && !microphone_) {
        // Must stand before the microphone opens, because `speak` uses it from the first callback
        // on. It can be replaced here since without a microphone nobody is encoding.
        encoder_.emplace();
        microphone_.emplace(headset_.microphone, VoiceFrames, [this](auto samples) { speak(samples); });
    }
    if (hears && !speaker_) speaker_.emplace(headset_.speaker, VoiceFrames, [this](auto samples) { hear(samples); });
}

void RelayClient::settleConnection() {
    std::unique_lock lock(lock_);
    // The old room's connection is dropped under the lock because `send` uses it from other
    // threads. Setting the time to 0 lets the new room connect without waiting out the old one's
    // pause.
    if (visit_ != wanted_.visit) {
        visit_ = wanted_.visit;
        connection_.reset();
        present_.clear();
        tryAgainAt_ = 0;
    }
    if (connection_ || wanted_.login.room().empty() || engine::monotonicSeconds() < tryAgainAt_) return;
    const RelayAccess relay = wanted_.relay;
    lock.unlock();
    // Opened without the lock, as it may take long; `stopping_` is handed over so that the
    // destructor can cut it short.
    auto fresh = relay.port > 0 ? RelayConnection::open(relay.host, relay.port, stopping_) : nullptr;
    lock.lock();
    tryAgainAt_ = engine::monotonicSeconds() + RetrySeconds;
    // The player may have left or changed the room meanwhile. The fresh connection is then thrown
    // away and the next turn starts over.
    if (visit_ != wanted_.visit) return;
    connection_ = std::move(fresh);
    // After a failed attempt this does nothing, since `send` checks for a connection. The lock is
    // still held, so no other call can send anything ahead of the login.
    greet();
}

/// Who comes back after a loss has all that he had.
void RelayClient::greet() {
    Voice::ToServer message;
    *message.mutable_login() = wanted_.login;
    send(message);
    if (!wanted_.published.empty()) {
        message.set_publish(wanted_.published);
        send(message);
    }
    for (const auto& [stream, voice] : wanted_.played) send(playing(stream, true));
}

void RelayClient::listen() {
    if (!connection_) {
        std::unique_lock lock(lock_);
        const auto called = [this] { return stopping_ || visit_ != wanted_.visit; };
        // Without a room there is nothing to retry, so the thread sleeps until it is told. With
        // one it wakes after a turn to see whether the next attempt is due.
        if (wanted_.login.room().empty())
            changed_.wait(lock, called);
        else
            changed_.wait_for(lock, std::chrono::milliseconds(TurnMilliseconds), called);
        return;
    }
    try {
        // Waiting and receiving go without the lock: others may send meanwhile, and `take` locks
        // for itself, which would deadlock otherwise. What arrived before the server closed is
        // still handed over, as `there` is looked at last.
        const bool there = connection_->wait(TurnMilliseconds);
        connection_->receive([this](const Voice::ToClient& message) { take(message); });
        const std::lock_guard lock(lock_);
        connection_->flush();
        if (there) return;
    } catch (const std::exception& error) {
        Loger::Debug(std::string("voices: ") + error.what());
    }
    lose();
}

void RelayClient::lose() {
    {
        const std::lock_guard lock(lock_);
        connection_.reset();
    }
    tryAgainAt_ = engine::monotonicSeconds() + RetrySeconds;
    std::vector<User> gone;
    for (const auto& [id, user] : std::exchange(present_, {})) gone.push_back(user);
    // Posted even when nobody was present, because the access has to be renewed in any case. If
    // the player has logged out by then, the notice is dropped and no token gets into the empty
    // login.
    post([this, gone](const Notifications& tell) {
        renewAccess();
        tell.roomUsers("", Change::Delete, gone);
    });
}

void RelayClient::take(const Voice::ToClient& message) {
    using Kind = Voice::ToClient;
    switch (message.kind_case()) {
        case Kind::kSound: {
            const std::lock_guard lock(lock_);
            // Packets of a stream that was just stopped may still arrive and are ignored.
            const auto voice = wanted_.played.find(message.sound().stream());
            if (voice != wanted_.played.end()) voice->second.take(message.sound().packet());
            break;
        }
        case Kind::kUsers: {
            const Change change = message.users().gone() ? Change::Delete : Change::Add;
            std::vector<User> users;
            for (const Voice::User& user : message.users().users()) users.push_back(userOf(user));
            for (const User& user : users) {
                if (change == Change::Add)
                    present_[user.id] = user;
                else
                    present_.erase(user.id);
            }
            post([=](const Notifications& tell) { tell.roomUsers("", change, users); });
            break;
        }
        case Kind::kStream:
            // The stream is copied into the notice, since `receive` reuses the message for the
            // next frame.
            post([stream = message.stream()](const Notifications& tell) {
                const StreamState state = stream.running() ? StreamState::Running : StreamState::None;
                (stream.own() ? tell.publisherState : tell.playerState)(stream.id(), state, 0);
            });
            break;
        case Kind::kBroadcast:
            post([room = room(), text = messageOf(message.broadcast())](const Notifications& tell) {
                tell.broadcast(room, {text});
            });
            break;
        case Kind::kBarrage:
            post([room = room(), text = messageOf(message.barrage())](const Notifications& tell) {
                tell.barrage(room, {text});
            });
            break;
        case Kind::KIND_NOT_SET:
            break;
    }
}

/// The main thread may be away for long, as in the background: only the newest values wait for it.
void RelayClient::measure() {
    const double now = engine::monotonicSeconds();
    {
        const std::lock_guard lock(lock_);
        // Nobody takes the values of a room that was left.
        if (visit_ != wanted_.visit) return;
        if (spectraSeconds_ <= 0 || now - measuredAt_ < spectraSeconds_) return;
        measuredAt_ = now;
        measured_.own = own_.take();
        measured_.others.clear();
        for (auto& [stream, voice] : wanted_.played)
            if (const auto loudness = voice.loudness.take()) measured_.others[stream] = {*loudness};
        if (!measured_.own && measured_.others.empty()) return;
        // At most one notice is on its way. With values every 0.1 seconds and a main thread away
        // for one second, about ten measurements overwrite each other and one notice delivers the
        // last.
        if (std::exchange(measured_.posted, true)) return;
    }
    post([this](const Notifications& tell) {
        // Taking the values also resets `posted`, which allows the next notice. The lock is
        // released before the listeners are called, because they may call the client, which locks
        // again.
        std::unique_lock lock(lock_);
        const Measured measured = std::exchange(measured_, {});
        lock.unlock();
        if (measured.own) tell.capturedSpectrum({*measured.own});
        if (!measured.others.empty()) tell.remoteSpectra(measured.others);
    });
}

void RelayClient::post(Notice notice) {
    const std::lock_guard lock(lock_);
    mailbox_->post([listener = std::weak_ptr(listener_), visit = visit_, notice = std::move(notice)] {
        // Holding the listener keeps the notifications alive during the call, even if one of them
        // destroys the client.
        const auto present = listener.lock();
        if (present && present->visit == visit) notice(present->notifications);
    });
}

std::string RelayClient::room() {
    const std::lock_guard lock(lock_);
    // This may already be the next room's name while an old message is handled. That does no harm:
    // the notice carries the old visit and is dropped.
    return wanted_.login.room();
}

// --- the devices -----------------------------------------------------------------------------------------------------

void RelayClient::speak(std::span<const float> samples) {
    Voice::ToServer message;
    // Encoded before the lock is taken, to hold it briefly. The loudness counts even when no
    // packet comes out or nobody is connected.
    message.set_sound(encoder_->encode(samples));
    const std::lock_guard lock(lock_);
    own_.add(samples);
    if (!message.sound().empty()) send(message);
}

void RelayClient::hear(std::span<float> samples) {
    {
        const std::lock_guard lock(lock_);
        for (auto& [stream, voice] : wanted_.played) voice.mixInto(samples);
    }
    // Applied after all voices are added up, since the sum can be too large where no single voice
    // is: 0.8 and 0.8 make 1.6.
    limiter_.apply(samples);
}

}  // namespace voice
