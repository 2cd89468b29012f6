/*
 * Checks who hears whom in matches and rooms by the sound itself. Each client gets a file with one
 * tone as its microphone and another file as its speaker, and a tone found in somebody's speaker
 * file tells whose voice has arrived. The tests act on both ends: they click in the clients and
 * change the server's world directly, under its mutex. forget() empties the speaker files where
 * only new sound may count.
 */
#include <gtest/gtest.h>

#include "localserver/base/voices.h"
#include "localserver/game/halls.h"
#include "localserver/players/notices.h"
#include "localserver/players/rewards.h"
#include "protocol/socket/sys_classify_user_info_update.pb.h"
#include "tests/support/players.h"
#include "tests/support/tones.h"

namespace {

/// Everybody is known by the tone that his microphone hears.
constexpr int Anna = 440, Ben = 1000, AnnaElsewhere = 1600;

class Voices : public testing::Test {
  protected:
    Voices() {
        // SDL's disk driver writes sound to a file instead of a device. join() starts the clients
        // after this constructor, so the setting is in place by then.
        setenv("SDL_AUDIODRIVER", "disk", 1);
        setenv("SDL_DISKAUDIOFILE", "/dev/null", 1);
    }
    // The environment belongs to the whole process, so tests that follow get the silent driver.
    ~Voices() override { setenv("SDL_AUDIODRIVER", "dummy", 1); }

    // The reference is kept while others join, so Players must not move its entries.
    Players::Player& join(const std::string& name, int tone) {
        Players::Player& player =
            players.add(name, {"--microphone", toneFile(folder, tone), "--speaker", speakerOf(tone)});
        // The uid is 0 until the client has one. The tests need it to reach the same player on the
        // server.
        EXPECT_TRUE(players.await([&] { return (player.uid = std::stoll(player.ask("uid"))) != 0; }));
        return player;
    }
    std::string speakerOf(int tone) const { return folder.path / std::to_string(tone); }
    bool hears(int listener, int tone) const { return strengthIn(speakerOf(listener), tone) > .1; }
    /// What was heard until now says nothing.
    void forget() const {
        // A tone that nobody has joined with has no file yet, and resize_file would throw on it.
        for (const int tone : {Anna, Ben, AnnaElsewhere})
            if (std::filesystem::exists(speakerOf(tone))) std::filesystem::resize_file(speakerOf(tone), 0);
    }
    /// The first time the phone asks whether he may be heard.
    void openVoice(const Players::Player& player, const std::string& button) {
        ASSERT_EQ(player.ask("click " + button), "ok");
        ASSERT_TRUE(players.awaitAnswer(player, "shown PhoneSheet/card/button0", "yes"));
        ASSERT_EQ(player.ask("key Return"), "ok");
    }
    /// Touches wait while a board or a room is built anew.
    void closeVoice(const Players::Player& player, const std::string& button) {
        // Looks before it clicks, because the same button opens the voice again.
        EXPECT_TRUE(players.await([&] {
            if (player.ask("shown " + button + "/close") == "yes") return true;
            player.ask("click " + button);
            return false;
        })) << button;
    }

    // Declared before players, so it is destroyed after them and the clients have their files to
    // the end.
    const TempFolder folder{"tones"};
    Players players;
};

class VoicesInAMatch : public Voices {
  protected:
    /// Early enough for him to have all skills when he comes to the lobby.
    const Players::Player& joinWithSkills(const std::string& name, int tone) {
        const Players::Player& player = join(name, tone);
        // The server works on its world at the same time, so its mutex is held for the change.
        const std::lock_guard lock(players.server->world().mutex);
        localserver::RewardList given;
        localserver::reward(players.server->world(), player.uid, localserver::stars, 20, given);
        return player;
    }
    const Players::Player& onTurn() {
        const Players::Player* found = nullptr;
        EXPECT_TRUE(players.await([&] {
            for (const auto& player : players.all)
                if (player.ask("turn") == "own") found = &player;
            return found != nullptr;
        }));
        return *found;
    }
    // Counts the answers to entering a match in the client's log. The first comes when the match
    // begins; a second one means that the board has been compared anew.
    int entriesOf(const Players::Player& player) const {
        const std::string log = players.readLog(player), reply = "<<<< KRoomEnterRsp";
        int count = 0;
        for (std::size_t at = 0; (at = log.find(reply, at)) != log.npos; ++at) ++count;
        return count;
    }
};

TEST_F(VoicesInAMatch, AreHeardWhileTheirSeatsAreOpen) {
    const Players::Player &anna = joinWithSkills("anna", Anna), &ben = joinWithSkills("ben", Ben);
    for (const auto& player : players.all) ASSERT_TRUE(players.awaitAnswer(player, "scene", "scene_main"));
    for (const auto& player : players.all) ASSERT_EQ(player.ask("find-match 2"), "ok");
    for (const auto& player : players.all)
        ASSERT_TRUE(players.await([&] { return !player.ask("match").empty(); })) << player.name;

    // The own seat is closed until its player opens it.
    EXPECT_FALSE(hears(Ben, Anna) || hears(Anna, Ben));
    for (const auto& player : players.all) openVoice(player, "topUI/player1/btn_talk");
    const auto bothHear = [&] { return hears(Ben, Anna) && hears(Anna, Ben); };
    EXPECT_TRUE(players.await(bothHear));
    EXPECT_FALSE(hears(Anna, Anna) || hears(Ben, Ben)) << "nobody hears himself";

    // Who has new tiles laid compares his board with the server's first.
    const Players::Player& player = onTurn();
    ASSERT_EQ(player.ask("click bottom/Tools/tools_01/2"), "ok");
    ASSERT_TRUE(players.await([&] { return entriesOf(player) == 2; }));
    // Both were audible before the new tiles. With the files emptied, the next check proves that
    // the voices came back afterwards.
    forget();
    EXPECT_TRUE(players.await(bothHear, 20));

    closeVoice(anna, "topUI/player1/btn_talk");
    EXPECT_TRUE(players.await([&] { return !hears(Ben, Anna) && hears(Anna, Ben); }));

    // He signs in on another device.
    {
        using namespace Proto;
        const std::lock_guard lock(players.server->world().mutex);
        localserver::notify(players.server->world(), ben.uid, SysNotify::UserInfoUpdateNty,
                            SysClassifyUserInfoUpdate::UiucAccount, SysNotify::SingleSysNotify());
    }
    ASSERT_TRUE(players.awaitAnswer(ben, "shown ForbidPanel", "yes"));
    // Coming back from the background must not bring the voice of a signed-out player back. The
    // last check passes only after waiting its full 3 seconds in vain.
    ben.ask("pause");
    ben.ask("resume");
    EXPECT_TRUE(players.await([&] { return !hears(Anna, Ben); }, 20));
    EXPECT_FALSE(players.await([&] { return hears(Anna, Ben); }, 3)) << "nothing wakes him up";
}

class VoicesInARoom : public Voices {
  protected:
    static std::string talkOf(int seat) { return seatOf(seat) + "/have/btn_talk"; }
    static std::string seatOf(int number) {
        return "VoiceRoomPanel/MicrophoneMenu/UserContent/seat" + std::to_string(number);
    }
    /// Of the button for the voice of whoever sits there.
    static bool shows(const Players::Player& player, int seat, const std::string& mark) {
        return player.ask("shown " + talkOf(seat) + "/" + mark) == "yes";
    }
    /// Touches wait until the room has come into sight.
    void sit(const Players::Player& player, int seat) {
        EXPECT_TRUE(players.await([&] {
            player.ask("click " + seatOf(seat) + "/no/btn_up");
            return player.ask("shown " + talkOf(seat)) == "yes";
        })) << player.name
            << " on " << seat;
    }
    // Takes away both the connection and the entry among the room's voices, so the client has to
    // get back into each of them.
    void loseLine(const Players::Player& player) {
        players.server->dropConnection(player.uid);
        localserver::World& world = players.server->world();
        const std::lock_guard lock(world.mutex);
        world.voices->remove(world.halls->of(player.uid)->info.room_id(), player.uid);
    }
};

TEST_F(VoicesInARoom, FollowTheirPlayersToOtherSeats) {
    // anna is a pointer because the last case moves it to a second client, while first stays with
    // the first device.
    Players::Player &first = join("anna", Anna), &ben = join("ben", Ben), *anna = &first;
    int annasTone = Anna;
    for (const auto& player : players.all) {
        ASSERT_TRUE(players.awaitAnswer(player, "scene", "scene_main"));
        ASSERT_EQ(player.ask("open VoiceRoomCtrl=Good morning!"), "ok");
        const int seat = &player == anna ? 4 : 5;
        sit(player, seat);
        openVoice(player, talkOf(seat));
    }

    // What disturbs Anna while Ben moves, and where she goes then.
    constexpr int Long = 20'000;
    const std::function<void()> nothing = [] {};
    // begins runs before Ben changes seats and ends after it, so the disturbance covers his move.
    // The cases build on each other, and each seat has to be free: Ben goes 5, 6, 3, 5, 2, 8 and
    // Anna 4, 2, 8, 4, 6, 3.
    const struct {
        const char* what;
        int bens, annas;
        std::function<void()> begins, ends;
    } cases[] = {
        {"nothing", 6, 2, nothing, nothing},
        {"lost answers", 3, 8,
         [&] {
             players.server->faults().order({.on = "ChangeSpeaker", .how = localserver::Fault::How::cut, .times = 2});
         },
         nothing},
        {"another application", 5, 4,
         [&] {
             anna->ask("pause");
             anna->away = true;
         },
         [&] {
             anna->away = false;
             anna->ask("resume");
         }},
        {"a cut line", 2, 6, [&] { loseLine(*anna); }, nothing},
        {"another device", 8, 3,
         [&] {
             // The first one reads the room just then, and gets the answer when she is signed out there.
             players.server->faults().order(
                 {.on = "GetRoomData", .how = localserver::Fault::How::late, .amount = Long});
             anna->ask("pause");
             anna->ask("resume");
         },
         [&] {
             // The same name with another tone: annasTone changes along, so the checks below
             // listen for the new device.
             anna = &join("anna", annasTone = AnnaElsewhere);
             EXPECT_TRUE(players.awaitAnswer(first, "shown ForbidPanel", "yes"));
             // Lets the late answer arrive now, when the first device has been signed out.
             players.server.wind(Long);
         }},
    };
    for (const auto& [what, bens, annas, begins, ends] : cases) {
        begins();
        sit(ben, bens);
        ends();
        // The game's time passes faster than the machine's until her line is back.
        EXPECT_TRUE(players.await([&] {
            players.step();
            return anna->ask("shown " + talkOf(bens)) == "yes";
        })) << what;
        sit(*anna, annas);
        // Both sit in their new places by now, and sound from before the move would satisfy the
        // check at once.
        forget();
        EXPECT_TRUE(players.await([&] { return hears(Ben, annasTone) && hears(annasTone, Ben); }, 20)) << what;
        // A voice that was open stays open across the move, and both clients have to show that for
        // both seats.
        for (const Players::Player* player : {anna, &ben})
            EXPECT_TRUE(players.await([&] { return shows(*player, annas, "open1") && shows(*player, bens, "open1"); }))
                << what << " for " << player->name;
    }
    // The late answer must not have brought the signed-out device back into the voices.
    EXPECT_EQ(first.ask("voice"), "") << "her first device";

    // What she has closed stays so.
    closeVoice(*anna, talkOf(3));
    // The closed state has to move along from seat 3 to seat 4: Ben no longer hears her, while she
    // goes on hearing him.
    sit(*anna, 4);
    EXPECT_TRUE(players.await([&] { return shows(*anna, 4, "close"); }));
    EXPECT_TRUE(players.await([&] { return !hears(Ben, annasTone) && hears(annasTone, Ben); }));
}

}  // namespace
