#include <gtest/gtest.h>

#include <iostream>

#include "engine/clock.h"
#include "tests/app/players.h"

namespace {

TEST(StartUp, OnlyTakesLongerWhenTheServerIsGoneForAWhile) {
    Players players;
    const double begun = engine::monotonicSeconds();
    const Players::Player& player = players.add("anna");
    ASSERT_TRUE(players.awaitAnswer(player, "scene", "scene_main"));
    const double whole = engine::monotonicSeconds() - begun;
    // The worker rests so long after each call.
    constexpr double rest = .1;
    const std::string log = players.readLog(player);
    int calls = 0;
    for (std::size_t at = 0; (at = log.find("<<<<<< ", at)) != log.npos; ++at) ++calls;
    std::cout << "To the lobby: " << whole << " s; its " << calls << " calls rest for " << calls * rest << " s\n";

    const Players::Player& late = players.add("ben");
    players.await([] { return false; }, .4);
    ASSERT_EQ(late.ask("scene"), "");
    players.all.front().away = true;
    players.server.stop();
    for (int i = 0; i < 50; ++i) late.client->step();
    players.server.start();
    EXPECT_TRUE(players.awaitAnswer(late, "scene", "scene_main"));
}

}  // namespace
