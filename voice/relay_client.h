#pragma once

#include <atomic>
#include <condition_variable>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <thread>

#include "engine/base/mailbox.h"
#include "engine/host/headset.h"
#include "engine/host/limiter.h"
#include "voice/headset.h"
#include "voice/played_voice.h"
#include "voice/relay_connection.h"
#include "voice/voice_service.h"

namespace voice {

/// Where the voices' server is, and what proves to it who asks.
struct RelayAccess {
    std::string host;
    int port = 0;
    std::string token;
};

/// The voice service that the game's own server offers. A thread of its own keeps the connection and the devices as
/// they are wanted: it comes back by itself after a loss, and without a server it goes on trying quietly.
class RelayClient final : public Service {
  public:
    /// `access` is asked on the main thread, with each login and after each loss.
    RelayClient(std::function<RelayAccess()> access, Headset headset);
    ~RelayClient() override;

    void setNotifications(Notifications notifications) override;
    void startSpectra(int milliseconds) override;
    void loginRoom(const std::string& room, const User& user, const RoomSettings& settings) override;
    void logoutRooms() override;
    void startPublishing(const std::string& stream) override;
    void stopPublishing() override { startPublishing(""); }
    void startPlaying(const std::string& stream) override;
    void setPlayVolume(const std::string& stream, int volume) override;
    void stopPlaying(const std::string& stream) override;
    void sendBarrage(const std::string& room, const std::string& text) override;

  private:
    using Notice = std::function<void(const Notifications&)>;
    /// Belongs to the main thread. Notices are on their way for a while: one that finds this gone, or the client in
    /// another room, comes too late.
    struct Listener {
        Notifications notifications;
        int visit = 0;
    };
    /// What the client wants to be. Without a room it wants nothing.
    struct Wanted {
        int visit = 0;
        Voice::Login login;
        RelayAccess relay;
        std::string published;
        std::map<std::string, PlayedVoice> played;
    };
    struct Measured {
        std::optional<float> own;
        std::map<std::string, Spectrum> others;
        bool posted = false;
    };

    void want(const Voice::Login& login, RelayAccess relay);
    void renewAccess();
    /// To the server, if it is there; `lock_` is held.
    void send(const Voice::ToServer& message);

    // --- the thread ---
    void run();
    void settleDevices();
    void settleConnection();
    void greet();
    void listen();
    void lose();
    void take(const Voice::ToClient& message);
    void measure();
    void post(Notice notice);
    std::string room();

    // --- the devices' threads ---
    void speak(std::span<const float> samples);
    void hear(std::span<float> samples);

    const std::function<RelayAccess()> access_;
    const Headset headset_;
    std::shared_ptr<Listener> listener_ = std::make_shared<Listener>();

    /// Never held for long: a voice would stutter.
    std::mutex lock_;
    std::condition_variable changed_;
    std::atomic<bool> stopping_ = false;

    // Guarded by the lock. Only the thread exchanges the connection.
    Wanted wanted_;
    std::shared_ptr<engine::Mailbox> mailbox_;
    std::unique_ptr<RelayConnection> connection_;
    Loudness own_;
    Measured measured_;
    double spectraSeconds_ = 0;

    // The thread's own.
    int visit_ = 0;
    std::map<std::string, User> present_;
    double measuredAt_ = 0, tryAgainAt_ = 0;
    std::optional<Encoder> encoder_;
    engine::Limiter limiter_{VoiceFrames.rate, 1};
    std::optional<engine::Microphone> microphone_;
    std::optional<engine::Speaker> speaker_;

    std::thread thread_;
};

}  // namespace voice
