/*
 * Plays whole matches between two real clients, anna and ben, on one server and checks that their
 * boards stay equal. The plain match is played to its end and left through the result; the
 * disturbed one is interrupted three times and compared after each. Every test ends in TearDown(),
 * which searches the clients' logs for errors and for tokens.
 */
#include <gtest/gtest.h>

#include <cstdlib>
#include <regex>

#include "tests/support/players.h"

namespace {

// Counts without overlap, so "aa" is found once in "aaa". The word must not be empty, or the
// search would never move on.
int count(const std::string& text, const std::string& word) {
    int found = 0;
    for (std::size_t at = 0; (at = text.find(word, at)) != text.npos; at += word.size()) ++found;
    return found;
}

class MatchOfClients : public testing::TestWithParam<int> {
  protected:
    void SetUp() override {
        // Skipping leaves the test's body out, but TearDown() still runs and then finds no
        // players.
        if (!std::getenv("WHOLE_MATCHES")) GTEST_SKIP() << "takes minutes; runs with WHOLE_MATCHES=1";
        for (const char* name : {"anna", "ben"}) players.add(name);
        for (const auto& player : players.all) ASSERT_TRUE(players.awaitAnswer(player, "scene", "scene_main"));
    }
    void enter(int seats) {
        for (const auto& player : players.all) ASSERT_EQ(player.ask("find-match " + std::to_string(seats)), "ok");
        for (const auto& player : players.all)
            ASSERT_TRUE(players.await([&] { return !player.ask("match").empty(); })) << player.name;
    }
    void TearDown() override {
        for (auto& player : players.all) {
            player.client.reset();
            const std::string log = players.readLog(player);
            // When the trouble is not found, find() gives npos, and substr() would throw on that.
            // The smaller of the two is then the log's size, which yields an empty text.
            for (const char* trouble : {"ERROR: AddressSanitizer", "runtime error: "})
                EXPECT_EQ(count(log, trouble), 0) << log.substr(std::min(log.size(), log.find(trouble)), 3000);
            // Every token of the server ends with a seal of 64 digits.
            ASSERT_NE(log.find("KHandshakeReq"), log.npos);
            if (HasFailure()) std::ofstream("build/app_test-" + player.name + ".log") << log;
            EXPECT_FALSE(std::regex_search(log, std::regex("[0-9a-f]{64}")));
        }
    }
    Players players;
};

TEST_P(MatchOfClients, StaysEqualToTheEndAndLeadsBackToTheLobby) {
    enter(GetParam());
    players.playToTheEnd();
    for (const auto& player : players.all) {
        ASSERT_TRUE(players.awaitAnswer(player, "result", "yes")) << player.name;
        EXPECT_EQ(player.ask("click game_end/btn_ok"), "ok");
        EXPECT_TRUE(players.awaitAnswer(player, "scene", "scene_main")) << player.name;
        // A client that loses track of the match enters the room again, which would make a second
        // request.
        EXPECT_EQ(count(players.readLog(player), ">>>> KRoomEnterReq"), 1) << "a client lost the thread";
    }
}

class DisturbedMatch : public MatchOfClients {};

TEST_P(DisturbedMatch, IsEnteredAgainWithTheServersBoard) {
    enter(GetParam());
    Players::Player &anna = players.all.front(), &ben = players.all.back();
    // Compares the boards before the move, to see that the disturbance left them equal, and after
    // it, to see that play goes on.
    const auto goesOn = [&](const char* after) {
        ASSERT_TRUE(players.await([&] { return !anna.ask("match").empty() && !ben.ask("match").empty(); })) << after;
        ASSERT_EQ(players.compare(), "") << after;
        players.move();
        ASSERT_EQ(players.compare(), "") << after;
    };
    goesOn("the start");

    players.server->dropConnection(anna.uid);
    // The condition never holds, so this simply lets four seconds pass.
    players.await([] { return false; }, 4);
    goesOn("a dropped connection");

    ben.ask("pause");
    ben.away = true;
    for (int i = 0; i < 200; ++i) players.step();
    ben.away = false;
    ben.ask("resume");
    players.await([] { return false; }, 2);
    goesOn("the background");

    // The new client knows nothing of the match and has to get the board from the server.
    Players::kill(anna);
    players.start(anna);
    goesOn("a new start");
}

INSTANTIATE_TEST_SUITE_P(Seats, DisturbedMatch, testing::Values(2));
INSTANTIATE_TEST_SUITE_P(Seats, MatchOfClients, testing::Values(2, 4));

}  // namespace
