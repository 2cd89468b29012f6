#include <gtest/gtest.h>

#include "engine/elements/input_field.h"
#include "localserver/players/friends.h"
#include "tests/support/players.h"

namespace {

/// Writes in the chat that is open.
void say(Players& players, const Players::Player& player, const std::string& text) {
    player.ask("click ChatRoomPanel/LowMenu/view/InputField");
    players.step();
    player.ask("type " + text);
    players.step();
    player.ask("key Return");
}

TEST(Friends, WriteToEachOtherAndFindItAgain) {
    Players players;
    Players::Player &mia = players.add("mia"), &leo = players.add("leo");
    for (Players::Player* player : {&mia, &leo}) {
        ASSERT_TRUE(players.awaitAnswer(*player, "scene", "scene_main")) << players.readLog(*player);
        player->uid = std::stoll(player->ask("uid"));
    }
    const auto sees = [&](const Players::Player& player, const std::string& text) {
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
    ASSERT_TRUE(sees(mia, "Where are you?"));
    players.start(leo);
    ASSERT_TRUE(players.awaitAnswer(leo, "scene", "scene_main"));
    EXPECT_TRUE(players.awaitAnswer(leo, "shown MainPanel/DownMenu/Content/tg_friend/anmition/red", "yes"));
    EXPECT_EQ(open(leo, mia), "ok");
    for (const char* text : {"Rematch? 😀", "Sure!", "Where are you?"}) EXPECT_TRUE(sees(leo, text)) << text;
    EXPECT_TRUE(players.awaitAnswer(leo, "shown MainPanel/DownMenu/Content/tg_friend/anmition/red", "no"));
}

}  // namespace
