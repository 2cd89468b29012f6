/*
 * Checks how a loaded season changes the player's segment, prizes and events. heard is compared
 * with the exact row of events, so one too many fails as well.
 */
#include "tests/progress/progress_fixture.h"

namespace {

TEST_F(ProgressTest, ASeasonThatCouldNotBeLoadedIsStillWatched) {
    EXPECT_FALSE(startSeason(false));
    inSeason(2, 40);
    server.put("UserGetLatestGameSeason", Season::GetLatestGameSeasonRsp());
    EXPECT_TRUE(stepUntil([&] { return SeasonPart::ins().seasonId == 2; }));
    settle();
    EXPECT_EQ(heard, "CHANGE_SEGMENT_HIGHEST CHANGE_SEASON ");

    // Loaded again and again, but it is no new one.
    const long asked = server.asked("GetGameSeasonRcd");
    EXPECT_TRUE(stepUntil([&] { return server.asked("GetGameSeasonRcd") > asked + 1; }));
    EXPECT_EQ(heard, "CHANGE_SEGMENT_HIGHEST CHANGE_SEASON ");
}

TEST_F(ProgressTest, TheHighestExperienceFallsWithANewSeasonOnly) {
    SeasonPart& season = SeasonPart::ins();
    // 95 lies between 90 and 180, so segment 2; the fall to 20 leaves the highest as it is and
    // makes no event.
    season.ChageExp(95);
    season.ChageExp(20);
    EXPECT_EQ(SegmentPart::ins().HeightSegment(), 2);
    // The server's 35 lies between 30 and 90, so the load brings segment 1 and the second event.
    inSeason(1, 35);
    startSeason();
    EXPECT_EQ(SegmentPart::ins().HeightSegment(), 1);
    EXPECT_EQ(heard, "CHANGE_SEGMENT_HIGHEST CHANGE_SEGMENT_HIGHEST ");
}

TEST_F(ProgressTest, TheTableOfPrizesGoesRound) {
    // With three rows season 4 is back at row 1 and season 6 at row 3: (season - 1) % 3 + 1.
    for (const auto& [season, row] : {std::pair{1, 1}, {3, 3}, {4, 1}, {6, 3}}) {
        SeasonPart::ins().seasonId = season;
        EXPECT_EQ(SeasonPart::ins().rewards()->ID, row) << season;
    }
}

}  // namespace
