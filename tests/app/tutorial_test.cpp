#include <gtest/gtest.h>

#include "tests/support/players.h"

namespace {

/// Does what the hand shows, and now and then something else.
class Pupil : public testing::Test {
  protected:
    std::string ask(const std::string& line) { return pupil.ask(line); }
    int step() { return std::stoi(ask("step-of-tutorial")); }
    /// Waits for the hand, in the time of the game. What he is given meanwhile he takes.
    bool awaitHand(const std::string& gesture) {
        const auto shown = [&] {
            if (ask("hand").starts_with(gesture)) return true;
            ask("click GoodsPanel/panel/Button");
            return false;
        };
        constexpr int Longest = 40 * 20;
        for (int i = 0; i < Longest; ++i) {
            if (shown()) return true;
            players.step();
        }
        return players.await(shown, 30);
    }
    void follow() {
        ASSERT_TRUE(awaitHand("tap")) << "in step " << step();
        ask(ask("hand"));
        players.step();
    }
    /// Touches everything around the board in every single frame until the next lesson begins.
    void fidget() {
        const auto lesson = [&] {
            for (const char* place : {"698 1282", "52 1282", "375 51"})
                if (ask("hand").empty()) ask(std::string("tap ") + place);
            return !ask("hand").empty();
        };
        EXPECT_TRUE(players.await(lesson));
        for (const char* opened : {"SettingsPanel", "ConfirmPanel", "ExpressionPenel/SetExpression/view"})
            EXPECT_NE(ask(std::string("shown ") + opened), "yes") << opened << " in step " << step();
    }
    void swap(const std::string& swipe) {
        ASSERT_TRUE(awaitHand("drag")) << "in step " << step();
        ask("swipe " + swipe);
        EXPECT_TRUE(players.await([&] { return ask("hand") != "drag"; })) << swipe;
    }

    Players players;
    const Players::Player& pupil = players.add("pupil");
};

TEST_F(Pupil, IsLedIntoHisFirstRealMatch) {
    ASSERT_EQ(ask("tutorial"), "ok");
    ASSERT_NO_FATAL_FAILURE(follow());
    EXPECT_EQ(step(), 2);
    fidget();
    ASSERT_NO_FATAL_FAILURE(follow());
    fidget();
    swap("3 3 1 0");

    // This would fit as well, but is not what he is to learn.
    ASSERT_TRUE(awaitHand("drag"));
    ask("swipe 3 4 -1 0");
    for (int i = 0; i < 20; ++i) players.step();
    EXPECT_EQ(ask("hand"), "drag");
    EXPECT_EQ(step(), 4);
    for (const char* swipe : {"3 5 0 -1", "2 3 0 1", "2 4 1 0", "1 6 -1 0"}) swap(swipe);

    follow();
    EXPECT_EQ(step(), 8) << "the bomb";
    follow();
    ASSERT_TRUE(players.awaitAnswer(pupil, "scene", "scene_main"));
    EXPECT_EQ(step(), 10);
    for (const char* button : {"of the new tier", "of its reward", "of a duel", "to play"}) {
        SCOPED_TRACE(button);
        ASSERT_NO_FATAL_FAILURE(follow());
    }
    EXPECT_EQ(step(), 12);
    EXPECT_TRUE(players.awaitAnswer(pupil, "scene", "scene_game")) << "a match that the server knows";
}

}  // namespace
