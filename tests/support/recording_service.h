/*
 * Turns calls on a voice service into words in one string, so a test can compare a whole sequence
 * at once. The string lives outside, in Calls, because the service notes its own destruction too.
 * The notifications handed in are kept without a note, for the test to call.
 */
#pragma once

#include <string>
#include <utility>

#include "voice/voice_service.h"

/// A voice service without voices: keeps what is asked of it, and tests speak through its notifications.
class RecordingService final : public voice::Service {
  public:
    /// Outlives the service.
    struct Calls {
        std::string all;
        // Hands over the words so far and starts afresh, so the next check sees just what came
        // after.
        std::string take() { return std::exchange(all, ""); }
    };

    explicit RecordingService(Calls& calls) : calls_(calls) {}
    ~RecordingService() override { note("destroyed"); }

    void setNotifications(voice::Notifications wanted) override { notifications = std::move(wanted); }
    void startSpectra(int milliseconds) override { note("spectra" + std::to_string(milliseconds)); }
    void loginRoom(const std::string& room, const voice::User& user, const voice::RoomSettings&) override {
        note("login" + room + ":" + user.id + ":" + user.name);
    }
    void logoutRooms() override { note("logout"); }
    void startPublishing(const std::string& stream) override { note("publish:" + stream); }
    void stopPublishing() override { note("unpublish"); }
    void startPlaying(const std::string& stream) override { note("play:" + stream); }
    void setPlayVolume(const std::string& stream, int volume) override {
        note("volume:" + stream + ":" + std::to_string(volume));
    }
    void stopPlaying(const std::string& stream) override { note("stop:" + stream); }
    void sendBarrage(const std::string& room, const std::string& text) override { note("barrage" + room + ":" + text); }

    voice::Notifications notifications;

  private:
    // A space closes each entry: user 7 named guest entering room r1 leaves "loginr1:7:guest ".
    void note(const std::string& call) { calls_.all += call + " "; }

    Calls& calls_;
};
