#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>

#include "core/tools/ordered_map.h"
#include "engine/base/key.h"
#include "voice/voice_service.h"

namespace SDK {

/// The client's one way to the voices. It is in one voice room at most: that of a hall room ("room") or that of a match
/// ("game"). Everybody's stream is called after his uid.
class sdk_Zego {
  public:
    enum class EventType { VOLUME, USERLOGIN, USERLOGOUT, BROADCAST, BARRAGE };
    /// All have "uid"; VOLUME adds "volume", BROADCAST "msg", BARRAGE "type" and "msg".
    using Payload = std::map<std::string, std::string>;
    using Listener = std::function<void(const Payload&)>;

    struct voice_data {
        /// Of the server, in seconds.
        double time = 0;
        float last = 0, voice = 0;
    };

    /// Makes the engine; tests put another one there.
    static inline std::function<std::unique_ptr<voice::Service>(const voice::Profile&)> makeEngine;

    /// Makes the engine once. Without one everything else is quiet.
    static void Init();
    static void Destroy();

    static void LoginRoom(const std::string& roomid, const std::string& kind);
    /// Ends the own voice too. Does nothing when the client is in a room of the other kind.
    static void LogoutRoom(const std::string& kind);

    /// Others hear the microphone, and the music steps back.
    static void StartPush();
    static void StopPush();
    /// 100 is as loud as it came; at 0 the stream goes on unheard.
    static void StartPull(std::int64_t uid, int volume);
    static void StopPull(std::int64_t uid);
    static void SetPullVolume(std::int64_t uid, int volume);
    /// Of the last moment; 0 when he is silent.
    static float getVolume(std::int64_t uid);

    /// To everybody else in the room.
    static void SendBarrageMessage(const std::string& msg, const std::string& type);

    /// One listener for each owner and event, the last one given.
    static void EventListener(EventType type, const engine::Key& owner, Listener listener);
    static void RemoveListener(EventType type, const engine::Key& owner);
    static void ClearListener() { eventListener.clear(); }

    static inline std::string room_id;
    /// Stays when the room is left.
    static inline std::string room_type;
    static inline bool is_Push = false;
    /// Who is in the voice room, by uid.
    static inline OrderedMap<std::string, voice::User> user_dict;

  private:
    static void createEngine();
    static void OnCapturedAudioSpectrumUpdate(const voice::Spectrum& bands);
    static void OnRemoteAudioSpectrumUpdate(const std::map<std::string, voice::Spectrum>& spectra);
    static void OnRoomUserUpdate(voice::Change change, const std::vector<voice::User>& users);
    static void OnIMRecvBroadcastMessage(const std::string& room, const std::vector<voice::Message>& messages);
    static void OnIMRecvBarrageMessage(const std::string& room, const std::vector<voice::Message>& messages);
    static void onStreamState(const std::string& what, const std::string& stream, voice::StreamState state);

    static void _on_volume(const std::string& uid, float volume);
    static void _on_event(EventType type, const Payload& payload);
    static void clearRoom();
    static void dumpVolumes();

    static inline std::unique_ptr<voice::Service> engine;
    static inline OrderedMap<std::string, voice_data> volumeDict;
    static inline std::map<EventType, OrderedMap<engine::Key, Listener>> eventListener;
};

}  // namespace SDK
