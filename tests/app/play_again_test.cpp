#include "app/scene_main.h"
#include "match/guide/guide_part.h"
#include "tests/support/lobby_fixture.h"

namespace {

class PlayAgain : public Lobby {};

/// Who was away during his match has forgotten its bet, and only a won one tells it again.
TEST_F(PlayAgain, ForCoinsTakesABet) {
    MatchPart& match = MatchPart::ins();
    const struct {
        Common::GamePlayType type;
        int bet;
        const char *shown, *hidden;
    } cases[] = {{Common::GptCoin, 0, "PlaceBetsIconCtrl", "PropCtrl"},
                 {Common::GptCoin, 100, "PropCtrl", "PlaceBetsIconCtrl"},
                 {Common::GptIntegral, 0, "PropCtrl", "PlaceBetsIconCtrl"}};
    for (const auto& c : cases) {
        match.gamePlayType = c.type;
        match.coinCount = c.bet;
        scene_main::PlayInit();
        EXPECT_TRUE(stepUntil([&] { return panels.CheckOpen(c.shown) && panels.allShown(); })) << c.bet;
        EXPECT_FALSE(panels.CheckOpen(c.hidden)) << c.bet;
    }
    match.coinCount = 0;
    match.gamePlayType = Common::GptIntegral;
}

/// After a lost line the server is asked where the player is, and may answer late.
TEST_F(PlayAgain, AnOldAnswerEndsNoNewSearch) {
    MatchPart& match = MatchPart::ins();
    const auto searches = [&] { return panels.CheckOpen("Match2Ctrl"); };
    match.pCount = 2;
    match.MatchSegment();
    const int old = match.search();
    match.MatchSegment();
    match.endSearch(old);
    EXPECT_TRUE(searches());
    match.endSearch(match.search());
    EXPECT_FALSE(searches());
}

}  // namespace
