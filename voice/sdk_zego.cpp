/*
 * Keeps the state of the one voice room and stands between the game and the voice engine. Calls go
 * to the engine with uids turned into stream names; its notifications come back here, update who
 * is present and how loud they are, and reach the listeners as text payloads. `makeEngine` has to
 * be set before `Init`, and where no engine exists the calls leave the voices alone. All state is
 * static and has no lock, so calls and notifications belong on one thread.
 */
#include "voice/sdk_zego.h"

#include <fmt/format.h>

#include <cmath>
#include <numeric>
#include <vector>

#include "account/login_part.h"
#include "account/timer_part.h"
#include "account/user_part.h"
#include "core/hub/frame_hub.h"
#include "core/resources/audio_manager.h"
#include "core/settings/settings.h"
#include "core/tools/guard.h"
#include "core/tools/loger.h"

namespace SDK {
namespace {

constexpr int SpectrumMilliseconds = 100;
constexpr voice::RoomSettings Room{.mostMembers = 499, .userNotifications = true};
constexpr float QuietMusic = .3f, UsualMusic = 1;
/// Seconds after which nobody speaks any more.
constexpr double FreshSeconds = .5;
constexpr std::string_view StreamPrefix = "sm_", BarrageSeparator = "||";

std::string ownId() {
    return std::to_string(UserPart::Uid);
}

std::string streamOf(std::int64_t uid) {
    return std::string(StreamPrefix) + std::to_string(uid);
}

std::string userOf(std::string stream) {
    // Removes the prefix wherever it stands: "sm_123" becomes "123", the key of the volumes and
    // the events.
    for (std::size_t at; (at = stream.find(StreamPrefix)) != stream.npos;) stream.erase(at, StreamPrefix.size());
    return stream;
}

float sumOf(const voice::Spectrum& bands) {
    return std::accumulate(bands.begin(), bands.end(), 0.f);
}

/// What a broken or silent stream measures lies far outside of any voice.
float plausible(float volume) {
    const float size = std::abs(volume);
    // A value that is not a number fails both comparisons and becomes 0 as well.
    return size >= .0001f && size < 10'000'000 ? volume : 0;
}

bool isFresh(const sdk_Zego::voice_data& entry) {
    return TimerPart::SERVICE_TIME_SECOND_D() - entry.time < FreshSeconds;
}

std::string_view nameOf(voice::StreamState state) {
    // Indexed by the state's value, so the names must follow the order of the enum, and a new
    // state needs a name here.
    constexpr std::string_view names[] = {"none", "requesting", "running"};
    return names[static_cast<std::size_t>(state)];
}

}  // namespace

void sdk_Zego::Init() {
    // An engine that could not be made is tried again with the next call.
    if (!engine) createEngine();
    nyFramework::ny_update::doInterval(
        "Zego_debug_volume", [](int) { dumpVolumes(); }, 1);
}

void sdk_Zego::createEngine() {
    const Settings& settings = Settings::current();
    if (makeEngine) engine = makeEngine({.appId = settings.voiceAppId, .appSign = settings.voiceAppSign});
    if (!engine) return;
    engine->setNotifications(
        {.capturedSpectrum = OnCapturedAudioSpectrumUpdate,
         .remoteSpectra = OnRemoteAudioSpectrumUpdate,
         .roomUsers = [](const std::string&, auto change, const auto& users) { OnRoomUserUpdate(change, users); },
         .broadcast = OnIMRecvBroadcastMessage,
         .barrage = OnIMRecvBarrageMessage,
         .publisherState = [](const auto& stream, auto state, int) { onStreamState("推流状态", stream, state); },
         .playerState = [](const auto& stream, auto state, int) { onStreamState("拉流状态", stream, state); }});
    engine->startSpectra(SpectrumMilliseconds);
}

void sdk_Zego::Destroy() {
    if (!engine) return;
    if (!room_id.empty()) engine->logoutRooms();
    engine.reset();
}

// --- rooms -----------------------------------------------------------------------------------------------------------

void sdk_Zego::clearRoom() {
    user_dict = {};
    volumeDict = {};
}

void sdk_Zego::LoginRoom(const std::string& roomid, const std::string& kind) {
    // An answer that was still on its way when he was signed out.
    if (LoginPart::ins().loggedOut) return;
    // Passes the current kind, so the check in `LogoutRoom` lets it through. This also happens
    // when the same room is entered again.
    if (!room_id.empty()) LogoutRoom(room_type);
    room_id = roomid;
    room_type = kind;
    if (!engine) return;
    clearRoom();
    Loger::Debug("进入房间：" + room_id);
    engine->loginRoom(room_id, {ownId(), UserPart::Name()}, Room);
}

void sdk_Zego::LogoutRoom(const std::string& kind) {
    // A late farewell must not end the next room: after a login of kind "game", a logout of kind
    // "room" changes nothing.
    if (kind != room_type) return;
    Loger::Debug("=========== 离开房间 =========");
    // Or the music would stay low, and the next room's seats would take him for heard.
    if (is_Push) StopPush();
    if (!engine) return;
    engine->logoutRooms();
    room_id.clear();
    clearRoom();
}

void sdk_Zego::OnRoomUserUpdate(voice::Change change, const std::vector<voice::User>& users) {
    const bool added = change == voice::Change::Add;
    for (const voice::User& user : users) {
        // The dictionary changes before the event goes out, so listeners already find the new
        // state. A user reported twice keeps his first entry, but the event is raised again.
        if (!added)
            user_dict.take(user.id);
        else if (!user_dict.find(user.id))
            user_dict[user.id] = user;
        _on_event(added ? EventType::USERLOGIN : EventType::USERLOGOUT, {{"uid", user.id}});
    }
}

// --- voices ----------------------------------------------------------------------------------------------------------

void sdk_Zego::StartPush() {
    // A late answer about his room must not open the microphone of who has been signed out.
    if (LoginPart::ins().loggedOut) return;
    Loger::Debug("========== 开启语音 ==========");
    Manager::AudioManager::SetMusicVolume(QuietMusic);
    if (!engine) return;
    is_Push = true;
    engine->startPublishing(streamOf(UserPart::Uid));
    // Starts from silence and raises a VOLUME event, so listeners hear of the change before the
    // first measurement comes.
    _on_volume(ownId(), 0);
}

void sdk_Zego::StopPush() {
    Loger::Debug("========= 关闭语音 ===========");
    Manager::AudioManager::SetMusicVolume(UsualMusic);
    if (!engine) return;
    // Cleared before the event below, so that a listener asking `getVolume` already gets 0;
    // spectra that come late count as 0 too.
    is_Push = false;
    engine->stopPublishing();
    _on_volume(ownId(), 0);
}

void sdk_Zego::StartPull(std::int64_t uid, int volume) {
    Loger::Debug("======== 拉取语音：" + std::to_string(uid));
    if (!engine) return;
    engine->startPlaying(streamOf(uid));
    // Has to follow `startPlaying`: the relay client ignores the volume of a stream it does not
    // play.
    engine->setPlayVolume(streamOf(uid), volume);
    _on_volume(std::to_string(uid), 0);
}

void sdk_Zego::StopPull(std::int64_t uid) {
    Loger::Debug("======== 停止语音:" + std::to_string(uid));
    if (!engine) return;
    engine->stopPlaying(streamOf(uid));
    _on_volume(std::to_string(uid), 0);
}

void sdk_Zego::SetPullVolume(std::int64_t uid, int volume) {
    if (engine) engine->setPlayVolume(streamOf(uid), volume);
}

void sdk_Zego::onStreamState(const std::string& what, const std::string& stream, voice::StreamState state) {
    Loger::Debug(fmt::format("{}{} :{}", what, stream, nameOf(state)));
    // Whatever the new state is, the old loudness no longer holds; the next spectrum brings a new
    // one.
    _on_volume(userOf(stream), 0);
}

// --- how loud they are -----------------------------------------------------------------------------------------------

void sdk_Zego::OnCapturedAudioSpectrumUpdate(const voice::Spectrum& bands) {
    // Measurements taken before the push ended may still arrive, and they must not show him
    // speaking.
    _on_volume(ownId(), is_Push ? sumOf(bands) : 0);
}

void sdk_Zego::OnRemoteAudioSpectrumUpdate(const std::map<std::string, voice::Spectrum>& spectra) {
    for (const auto& [stream, bands] : spectra)
        if (stream.find(StreamPrefix) != stream.npos) _on_volume(userOf(stream), plausible(sumOf(bands)));
}

/// A value that stands still is taken for silence: no voice does that.
void sdk_Zego::_on_volume(const std::string& uid, float volume) {
    // `last` trails one step behind `voice`, so a standing value passes twice before it counts as
    // silence: 5, 5, 5, 5 is stored as 5, 5, 0, 0. While it stands, `last` stays 5 and keeps
    // catching it; a 6 then passes at once.
    if (voice_data* entry = volumeDict.find(uid)) {
        if (volume == entry->last)
            volume = 0;
        else
            entry->last = entry->voice;
    }
    voice_data& entry = volumeDict[uid];
    entry.voice = volume;
    // Renewed for silence too, so an entry goes stale when nothing is reported, not when the value
    // is 0.
    entry.time = TimerPart::SERVICE_TIME_SECOND_D();
    _on_event(EventType::VOLUME, {{"uid", uid}, {"volume", fmt::format("{}", volume)}});
}

float sdk_Zego::getVolume(std::int64_t uid) {
    if (uid == UserPart::Uid && !is_Push) return 0;
    const voice_data* entry = volumeDict.find(std::to_string(uid));
    // With spectra asked for every 100 milliseconds, about five in a row have to be missing before
    // the last value is dropped. Whoever has no entry counts as silent.
    return entry && isFresh(*entry) ? entry->voice : 0;
}

void sdk_Zego::dumpVolumes() {
    if (!Loger::isDebug) return;
    std::string line;
    for (const auto& [uid, entry] : volumeDict)
        line += fmt::format("{}_{}_{},", uid, entry.voice, isFresh(entry) ? "True" : "False");
    Loger::Debug(line);
}

// --- messages --------------------------------------------------------------------------------------------------------

void sdk_Zego::SendBarrageMessage(const std::string& msg, const std::string& type) {
    // The receiver splits at the first separator, so the type must not contain one.
    if (engine) engine->sendBarrage(room_id, type + std::string(BarrageSeparator) + msg);
}

void sdk_Zego::OnIMRecvBroadcastMessage(const std::string& room, const std::vector<voice::Message>& messages) {
    for (const voice::Message& message : messages) {
        Loger::Debug("接受广播消息：" + room + " " + message.text);
        _on_event(EventType::BROADCAST, {{"uid", message.sender.id}, {"msg", message.text}});
    }
}

void sdk_Zego::OnIMRecvBarrageMessage(const std::string& room, const std::vector<voice::Message>& messages) {
    for (const voice::Message& message : messages) {
        Loger::Debug("接受弹幕消息：" + room + " " + message.text);
        // "a||b||c" gives the type "a" and the message "b||c": separators within the message
        // survive.
        const std::size_t end = message.text.find(BarrageSeparator);
        if (end == message.text.npos) {
            Loger::Warning("a barrage text without a type");
            // Skips just this text; the others of the same delivery are still handled.
            continue;
        }
        _on_event(EventType::BARRAGE, {{"uid", message.sender.id},
                                       {"type", message.text.substr(0, end)},
                                       {"msg", message.text.substr(end + BarrageSeparator.size())}});
    }
}

// --- listeners -------------------------------------------------------------------------------------------------------

void sdk_Zego::EventListener(EventType type, const engine::Key& owner, Listener listener) {
    // Replacing or removing a listener during an event takes effect with the next one, because
    // `_on_event` works on a copy.
    eventListener[type][owner] = std::move(listener);
}

void sdk_Zego::RemoveListener(EventType type, const engine::Key& owner) {
    eventListener[type].take(owner);
}

void sdk_Zego::_on_event(EventType type, const Payload& payload) {
    // A copy: listeners may add and remove each other.
    const auto& table = eventListener[type];
    // Walking the table itself would break as soon as a listener changed it. The price is that a
    // listener removed by an earlier one is still called this time, so what it uses has to outlive
    // the event.
    const std::vector<std::pair<engine::Key, Listener>> listeners(table.begin(), table.end());
    for (const auto& [owner, listener] : listeners)
        if (listener) guarded("voice event", owner, [&] { listener(payload); });
}

}  // namespace SDK
