#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <vector>

namespace voice {

/// Which application asks the voice service. All clients have the same.
struct Profile {
    std::uint32_t appId = 0;
    std::string appSign;
    enum class Scenario { General = 0, Communication = 1, Live = 2 } scenario = Scenario::Communication;
};

struct User {
    std::string id, name;
};

struct RoomSettings {
    int mostMembers = 0;
    /// Whether to tell who comes and goes.
    bool userNotifications = false;
};

struct Message {
    std::string text;
    std::uint64_t id = 0;
    /// In milliseconds of the service's clock.
    std::int64_t sent = 0;
    User sender;
};

/// How loud each band of a sound is.
using Spectrum = std::vector<float>;
enum class Change { Add = 0, Delete = 1 };
enum class StreamState { None = 0, Requesting = 1, Running = 2 };

/// What a voice service tells, always on the main thread.
struct Notifications {
    std::function<void(const Spectrum&)> capturedSpectrum;
    /// By stream.
    std::function<void(const std::map<std::string, Spectrum>&)> remoteSpectra;
    std::function<void(const std::string& room, Change, const std::vector<User>&)> roomUsers;
    std::function<void(const std::string&room, const std::vector<Message>&)> broadcast, barrage;
    std::function<void(const std::string&stream, StreamState, int error)> publisherState, playerState;
};

/// An engine of a voice service. It is made with a profile and releases all it has with its end. Nothing waits: what
/// comes of a call is told by the notifications.
class Service {
  public:
    virtual ~Service() = default;

    virtual void setNotifications(Notifications notifications) = 0;
    /// Own and remote spectra come at this interval from then on.
    virtual void startSpectra(int milliseconds) = 0;

    /// What is published and played already, goes on in the room.
    virtual void loginRoom(const std::string& room, const User& user, const RoomSettings& settings) = 0;
    /// Ends publishing and playing too.
    virtual void logoutRooms() = 0;

    virtual void startPublishing(const std::string& stream) = 0;
    virtual void stopPublishing() = 0;
    /// Harmless for a stream that already plays; waits for one that does not exist yet.
    virtual void startPlaying(const std::string& stream) = 0;
    /// In percent; 0 silences it.
    virtual void setPlayVolume(const std::string& stream, int volume) = 0;
    virtual void stopPlaying(const std::string& stream) = 0;

    /// To everybody else in the room.
    virtual void sendBarrage(const std::string& room, const std::string& text) = 0;
};

}  // namespace voice
