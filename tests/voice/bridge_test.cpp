/*
 * Tests the static voice interface sdk_Zego against a recording service instead of a real one.
 * Calls go down through sdk_Zego and are written into calls as short words; notifications come up
 * when a test raises them on the service, and show in the volumes, the user list or the listeners'
 * log. As sdk_Zego keeps its state in statics, the fixture sets it up before each test and clears
 * it afterwards.
 */
#include <gtest/gtest.h>

#include <stdexcept>

#include "account/login_part.h"
#include "account/user_part.h"
#include "engine/base/identity.h"
#include "tests/support/answers.h"
#include "tests/support/recording_service.h"
#include "voice/sdk_zego.h"

namespace {

using SDK::sdk_Zego;
using Event = sdk_Zego::EventType;

class Bridge : public ServerClock {
  protected:
    Bridge() {
        // Must be set before Init, which makes the engine through it. sdk_Zego owns the service,
        // so the pointer kept here is good only until Destroy.
        sdk_Zego::makeEngine = [this](const voice::Profile&) {
            auto made = std::make_unique<RecordingService>(calls);
            service = made.get();
            return made;
        };
        sdk_Zego::Init();
        // take() also empties the record, so each later check sees just the calls made since the
        // one before.
        EXPECT_EQ(calls.take(), "spectra100 ");
    }
    ~Bridge() override {
        sdk_Zego::Destroy();
        sdk_Zego::ClearListener();
        sdk_Zego::makeEngine = nullptr;
        sdk_Zego::room_id.clear();
        sdk_Zego::room_type.clear();
        sdk_Zego::is_Push = false;
    }
    // Writes the key and then the payload's values, each after a colon, into heard. A second
    // listener with the same key takes the place of the first.
    void hear(Event type, const std::string& key) {
        sdk_Zego::EventListener(type, key, [this, key](const sdk_Zego::Payload& payload) {
            heard += key;
            for (const auto& [name, value] : payload) heard += ":" + value;
            heard += " ";
        });
    }
    /// What is measured of another player.
    float speak(std::int64_t uid, std::vector<float> bands) {
        service->notifications.remoteSpectra({{"sm_" + std::to_string(uid), std::move(bands)}});
        return sdk_Zego::getVolume(uid);
    }

    RecordingService::Calls calls;
    RecordingService* service = nullptr;
};

TEST_F(Bridge, IsInOneRoomAtMostAndSpeaksNowhereElse) {
    sdk_Zego::LoginRoom("77", "room");
    EXPECT_EQ(calls.take(), "login77:10001:Mia ");
    service->notifications.roomUsers("77", voice::Change::Add, {{"5", "Leo"}});
    EXPECT_EQ(sdk_Zego::user_dict.size(), 1u);

    sdk_Zego::StartPush();
    calls.take();
    sdk_Zego::LoginRoom("88", "game");
    EXPECT_EQ(calls.take(), "unpublish logout login88:10001:Mia ");
    EXPECT_FALSE(sdk_Zego::is_Push);
    EXPECT_EQ(sdk_Zego::user_dict.size(), 0u);
    sdk_Zego::StartPush();
    calls.take();
    // The type passed in differs from that of the current room, "game", so nothing is left.
    sdk_Zego::LogoutRoom("room");
    EXPECT_EQ(calls.take(), "") << "a hall room's screen that closes late must not end the match's voices";
    EXPECT_EQ(sdk_Zego::room_id, "88");
    sdk_Zego::LogoutRoom("game");
    EXPECT_EQ(calls.take(), "unpublish logout ");
    EXPECT_FALSE(sdk_Zego::is_Push);
    EXPECT_EQ(sdk_Zego::room_id, "");
    EXPECT_EQ(sdk_Zego::room_type, "game");
}

TEST_F(Bridge, NobodyHearsWhoHasBeenSignedOut) {
    LoginPart::ins().loggedOut = true;
    sdk_Zego::LoginRoom("77", "room");
    sdk_Zego::StartPush();
    // Put back before the checks, since the login part is shared with the other tests.
    LoginPart::ins().loggedOut = false;
    EXPECT_EQ(calls.take(), "");
    EXPECT_FALSE(sdk_Zego::is_Push);
}

TEST_F(Bridge, AStandingVolumeIsSilence) {
    // The two bands add up to the measured value, 5 being 3 and 2. A sum equal to the one two
    // measurements earlier counts as silence: 5, 7, 5 ends in 0, and of four times 300 the last
    // two do.
    for (const auto& [measured, stored] : std::vector<std::pair<float, float>>{{5, 5}, {7, 7}, {5, 0}, {9, 9}})
        EXPECT_EQ(speak(42, {measured - 2, 2}), stored);
    for (const float stored : {300.f, 300.f, 0.f, 0.f}) EXPECT_EQ(speak(43, {300}), stored);
    // A sum can be too small or too large to count as a voice; 25'000 lies between and is kept.
    EXPECT_EQ(speak(44, {.00005f}), 0);
    EXPECT_EQ(speak(45, {12'345'678}), 0);
    EXPECT_EQ(speak(46, {25'000}), 25'000);
    // The stream's name has to begin with "sm_" and a number, so neither of these sets a volume
    // for 47.
    service->notifications.remoteSpectra({{"music", {500}}, {"xsm_47", {500}}});
    EXPECT_EQ(sdk_Zego::getVolume(47), 0);
    service->notifications.playerState("sm_46", voice::StreamState::None, 3);
    EXPECT_EQ(sdk_Zego::getVolume(46), 0);
}

TEST_F(Bridge, VolumesGrowOld) {
    setClock(1000);
    EXPECT_EQ(speak(42, {500}), 500);
    setClock(1001);
    EXPECT_EQ(sdk_Zego::getVolume(42), 0);
}

TEST_F(Bridge, HearsItselfOnlyWhilePublishing) {
    const std::int64_t own = UserPart::Uid;
    service->notifications.capturedSpectrum({400});
    EXPECT_EQ(sdk_Zego::getVolume(own), 0);
    sdk_Zego::StartPush();
    // The same spectrum was ignored before StartPush. StopPush also forgets the volume, as the
    // last check shows.
    service->notifications.capturedSpectrum({400});
    EXPECT_EQ(sdk_Zego::getVolume(own), 400);
    sdk_Zego::StopPush();
    sdk_Zego::StartPull(42, 150);
    sdk_Zego::StopPull(42);
    EXPECT_EQ(calls.take(), "publish:sm_10001 unpublish play:sm_42 volume:sm_42:150 stop:sm_42 ");
    EXPECT_EQ(sdk_Zego::getVolume(own), 0);
}

TEST_F(Bridge, SplitsBarragesAndHandsBroadcastsOn) {
    hear(Event::BARRAGE, "barrage");
    hear(Event::BROADCAST, "broadcast");
    sdk_Zego::LoginRoom("77", "room");
    calls.take();
    sdk_Zego::SendBarrageMessage("a||b", "txt");
    EXPECT_EQ(calls.take(), "barrage77:txt||a||b ");
    // The first "||" parts the type from the text, so the text may contain more of them. An empty
    // type is allowed, but without a separator nothing is handed on. A broadcast is not split at
    // all.
    for (const char* text : {"txt||a||b", "||x", "typeless"})
        service->notifications.barrage("77", {{.text = text, .sender = {"5", "Leo"}}});
    service->notifications.broadcast("77", {{.text = "0a||0b", .sender = {"5", "Leo"}}});
    EXPECT_EQ(heard, "barrage:a||b:txt:5 barrage:x::5 broadcast:0a||0b:5 ");
}

TEST_F(Bridge, ListenersMayFailAndReplaceEachOther) {
    hear(Event::USERLOGIN, "old");
    // Takes the place of "old", then adds a listener in the middle of the round and fails. "other"
    // must still be told, and "late" has to wait for the next round.
    sdk_Zego::EventListener(Event::USERLOGIN, "old", [this](const auto&) {
        hear(Event::USERLOGIN, "late");
        throw std::runtime_error("a listener's mistake");
    });
    hear(Event::USERLOGIN, "other");
    const std::vector<voice::User> leo{{"5", "Leo"}};
    service->notifications.roomUsers("", voice::Change::Add, leo);
    EXPECT_EQ(std::exchange(heard, ""), "other:5 ");
    sdk_Zego::RemoveListener(Event::USERLOGIN, "old");
    service->notifications.roomUsers("", voice::Change::Add, leo);
    // They are told in the order in which they were added, not in that of their keys.
    EXPECT_EQ(std::exchange(heard, ""), "other:5 late:5 ");
    hear(Event::USERLOGOUT, "gone");
    service->notifications.roomUsers("", voice::Change::Delete, {{"6", "Nobody"}});
    EXPECT_EQ(heard, "gone:6 ");
}

TEST_F(Bridge, WithoutAnEngineNothingHappens) {
    sdk_Zego::Destroy();
    EXPECT_EQ(calls.take(), "destroyed ");
    sdk_Zego::LoginRoom("77", "room");
    sdk_Zego::LogoutRoom("room");
    // The room is remembered even though no engine could enter it, and leaving does not clear it
    // either.
    EXPECT_EQ(sdk_Zego::room_id, "77");
    sdk_Zego::StartPush();
    EXPECT_FALSE(sdk_Zego::is_Push);
    sdk_Zego::StartPull(42, 150);
    sdk_Zego::SendBarrageMessage("a", "txt");
    EXPECT_EQ(sdk_Zego::getVolume(42), 0);
}

}  // namespace
