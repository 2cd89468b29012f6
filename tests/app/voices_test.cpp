#include <gtest/gtest.h>

#include "tests/support/players.h"
#include "tests/support/tones.h"

namespace {

TEST(VoicesInAMatch, AreHeardWhenTheirSeatsAreOpen) {
    const TempFolder folder("tones");
    setenv("SDL_AUDIODRIVER", "disk", 1);
    setenv("SDL_DISKAUDIOFILE", "/dev/null", 1);
    Players players;
    const auto join = [&](const std::string& name, int tone) {
        players.add(name, {"--microphone", toneFile(folder, tone), "--speaker", folder.path / name});
    };
    join("anna", 440);
    join("ben", 1000);
    const auto hears = [&](const char* name, int tone) { return strengthIn(folder.path / name, tone) > .1; };
    for (const auto& player : players.all) ASSERT_TRUE(players.awaitAnswer(player, "scene", "scene_main"));
    for (const auto& player : players.all) ASSERT_EQ(player.ask("find-match 2"), "ok");
    for (const auto& player : players.all)
        ASSERT_TRUE(players.await([&] { return !player.ask("match").empty(); })) << player.name;

    // The own seat is closed until its player opens it, and the phone asks him the first time.
    EXPECT_FALSE(hears("ben", 440) || hears("anna", 1000));
    for (const auto& player : players.all) {
        ASSERT_EQ(player.ask("click topUI/player1/btn_talk"), "ok");
        ASSERT_TRUE(players.awaitAnswer(player, "shown PhoneSheet/card/button0", "yes"));
        ASSERT_EQ(player.ask("key Return"), "ok");
    }
    EXPECT_TRUE(players.await([&] { return hears("ben", 440) && hears("anna", 1000); }));
    EXPECT_FALSE(hears("anna", 440) || hears("ben", 1000)) << "nobody hears himself";

    const auto& anna = players.all.front();
    ASSERT_EQ(anna.ask("click topUI/player1/btn_talk"), "ok");
    EXPECT_TRUE(players.await([&] { return !hears("ben", 440) && hears("anna", 1000); }));
    setenv("SDL_AUDIODRIVER", "dummy", 1);
}

}  // namespace
