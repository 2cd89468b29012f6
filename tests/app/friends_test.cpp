/*
 * Runs two players against one local server and lets them chat, invite each other and play. The
 * tests steer each player with text commands through ask, and look into the server's world under
 * its lock to learn about rooms, readiness and connections. Since the players and the server move
 * on at their own pace, nearly every expectation is awaited and not read once. Several tests kill
 * a player or cut his connection to check what the other one sees and what is there on his return.
 */
#include <gtest/gtest.h>

#include "engine/elements/input_field.h"
#include "localserver/game/halls.h"
#include "localserver/game/matches.h"
#include "tests/support/players.h"

namespace {

/// Writes in the chat that is open.
void say(Players& players, const Players::Player& player, const std::string& text) {
    player.ask("click ChatRoomPanel/LowMenu/view/InputField");
    // The step between two commands lets the player handle the click before the text comes, and
    // the text before Return sends it.
    players.step();
    player.ask("type " + text);
    players.step();
    player.ask("key Return");
}

/// Two who stand in the lobby.
struct Friends : testing::Test {
    Friends() {
        for (Players::Player* player : {&mia, &leo}) {
            EXPECT_TRUE(players.awaitAnswer(*player, "scene", "scene_main")) << players.readLog(*player);
            // Asked only after the lobby has been reached, because every later look into the
            // server goes by this uid.
            player->uid = std::stoll(player->ask("uid"));
        }
    }

    static void invite(const Players::Player& player, const Players::Player& other) {
        ASSERT_EQ(player.ask("open InviteRoomCtrl=" + std::to_string(other.uid)), "ok");
    }
    /// What the server says.
    template <class Question>
    auto atServer(Question question) {
        // The lock is held while the question runs, since the server changes its world at the same
        // time. The question should therefore be short and must not wait for a player.
        const std::lock_guard lock(players.server->world().mutex);
        return question(players.server->world());
    }
    /// The number of his room; empty when he is in none.
    std::string roomOf(const Players::Player& player) {
        return atServer([&](localserver::World& world) {
            const localserver::Hall* hall = world.halls->of(player.uid);
            return hall ? hall->info.room_id() : "";
        });
    }
    // Two players without a room would both give an empty number and so seem to share one, hence
    // the first check.
    bool together() { return !roomOf(mia).empty() && roomOf(mia) == roomOf(leo); }
    bool isReady(const Players::Player& player) {
        // Only for a player who is in a hall, because the result of the lookup is used without a
        // check.
        return atServer([&](auto& world) { return world.halls->of(player.uid)->find(player.uid)->ready; });
    }

    // Has to stand before the two references, which are bound to players that add creates in it.
    Players players;
    Players::Player &mia = players.add("mia"), &leo = players.add("leo");
};

TEST_F(Friends, WriteToEachOtherAndFindItAgain) {
    const auto sees = [&](const Players::Player& player, const std::string& text) {
        // The bar at the end makes the text match up to its end, so a longer message that merely
        // begins the same way does not count.
        return players.await([&] { return player.ask("texts").find("Text: " + text + " |") != std::string::npos; });
    };
    const auto open = [](const Players::Player& player, const Players::Player& other) {
        return player.ask("open ChatRoomCtrl=" + std::to_string(other.uid));
    };
    EXPECT_EQ(open(mia, leo), "ok");
    EXPECT_EQ(open(leo, mia), "ok");
    ASSERT_TRUE(players.awaitAnswer(mia, "shown ChatRoomPanel/TopMenu", "yes"));
    ASSERT_TRUE(players.awaitAnswer(leo, "shown ChatRoomPanel/TopMenu", "yes"));
    say(players, mia, "Rematch? 😀");
    ASSERT_TRUE(sees(leo, "Rematch? 😀"));
    say(players, leo, "Sure!");
    ASSERT_TRUE(sees(mia, "Sure!"));

    // What comes while he is away waits for him.
    Players::kill(leo);
    say(players, mia, "Where are you?");
    // Waits until the message shows up on the writer's side before the other player is started, so
    // that it really was written in his absence.
    ASSERT_TRUE(sees(mia, "Where are you?"));
    players.start(leo);
    ASSERT_TRUE(players.awaitAnswer(leo, "scene", "scene_main"));
    EXPECT_TRUE(players.awaitAnswer(leo, "shown MainPanel/DownMenu/Content/tg_friend/anmition/red", "yes"));
    EXPECT_EQ(open(leo, mia), "ok");
    for (const char* text : {"Rematch? 😀", "Sure!", "Where are you?"}) EXPECT_TRUE(sees(leo, text)) << text;
    // The red mark was on after the start and has to go out once the chat has been opened.
    EXPECT_TRUE(players.awaitAnswer(leo, "shown MainPanel/DownMenu/Content/tg_friend/anmition/red", "no"));
}

TEST_F(Friends, WhoInviteEachOtherMeet) {
    const auto stands = [&](const Players::Player& player) {
        return players.awaitAnswer(player, "shown InviteRoomPanel/UserPanelMenu/player_r", "yes");
    };
    // From both at once to one after the other has waited for long.
    const std::pair<Players::Player*, Players::Player*> orders[] = {{&mia, &leo}, {&leo, &mia}};
    // Two orders and six pauses make twelve meetings, all with the same two players, so each round
    // has to end with both out of their room.
    for (const auto& [first, second] : orders)
        for (const double between : {0., .1, .2, .3, .5, 3.}) {
            invite(*first, *second);
            // The condition is never true, so this simply lets the given time pass while the
            // players go on running.
            if (between > 0) players.await([] { return false; }, between);
            invite(*second, *first);
            EXPECT_TRUE(players.await([&] { return together(); })) << first->name << " first, " << between;
            EXPECT_TRUE(stands(mia) && stands(leo)) << first->name << " first, " << between;
            for (const Players::Player* player : {&mia, &leo}) {
                // A button takes no second press within half a second, and on a busy machine the last room may have
                // been left just now. Who was a guest is sent away with his host.
                EXPECT_TRUE(players.await([&] {
                    // The server decides whether he is out. Until it does, the two buttons are
                    // pressed again on each try, and presses that come too early do no harm.
                    if (roomOf(*player).empty()) return true;
                    player->ask("click InviteRoomPanel/UserPanelMenu/btn_quit_l");
                    player->ask("click InviteRoomPanel/ConfirmMenu/btn_yes");
                    return false;
                }));
                // The room may be gone on the server before the panel is, and an invitation sent
                // under the old panel would disturb the next round.
                EXPECT_TRUE(players.awaitAnswer(*player, "shown InviteRoomPanel", "no"));
            }
        }
}

TEST_F(Friends, BeginTheirDuelWhileOneOfThemStarts) {
    invite(mia, leo);
    invite(leo, mia);
    ASSERT_TRUE(players.await([&] { return together() && isReady(mia) && isReady(leo); }));
    Players::kill(leo);
    // The length of the log before the restart, so that the search below finds only what the new
    // run writes.
    const std::size_t before = players.readLog(leo).size();
    players.start(leo);
    // He asks whether he is in a match, and a moment later he is.
    ASSERT_TRUE(players.await([&] { return players.readLog(leo).find("检测游戏", before) != std::string::npos; }));
    // Ten seconds pass on the server at once, so that the duel begins just while the restarted
    // player is still coming up.
    players.server.wind(10'000);
    EXPECT_TRUE(players.await([&] { return !mia.ask("match").empty() && !leo.ask("match").empty(); }))
        << players.readLog(leo).substr(before);
}

TEST_F(Friends, PlayOnAfterADuelThatPassedWithoutOneOfThem) {
    invite(mia, leo);
    invite(leo, mia);
    ASSERT_TRUE(players.await([&] { return together(); }));
    // His line breaks, and he comes back only after the end.
    mia.away = true;
    players.server->faults().order({.on = "KHeartbeatReport", .how = localserver::Fault::How::drop});
    ASSERT_TRUE(players.await([&] { return atServer([&](auto& world) { return !world.connected(leo.uid); }); }));
    // Now the roles change: the first player takes part again and the one who was cut off stays
    // away.
    std::swap(mia.away, leo.away);
    ASSERT_TRUE(players.await([&] { return !mia.ask("match").empty(); }));
    // Takes him out of the match on the server, which ends the duel. The wait before it makes sure
    // that there is a match to leave.
    atServer([&](auto& world) { return world.matches->matchOf(leo.uid)->leave(leo.uid); });
    ASSERT_TRUE(players.awaitAnswer(mia, "result", "yes"));
    leo.away = false;
    // He is ready as soon as he is back, but the next duel must wait until the other player has
    // left the result with the button below.
    ASSERT_TRUE(players.await([&] { return isReady(leo); }));
    EXPECT_FALSE(isReady(mia)) << "the next one would begin under the result";
    ASSERT_EQ(mia.ask("click game_end/btn_play"), "ok");
    EXPECT_TRUE(players.await([&] { return !mia.ask("match").empty() && !leo.ask("match").empty(); }));
}

}  // namespace
