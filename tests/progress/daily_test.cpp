/*
 * Tests the daily gifts and the map pieces against a scripted server: put() sets the reply to a
 * method, and take() removes it, so that the answer is lost. Both features are followed through a
 * refusal, a lost answer and a success. What the player would see is read back from SignInPart and
 * MapPart, and messages shown on the way are collected in `heard`.
 */
#include "economy/owned/package_part.h"
#include "progress/daily_spin_part.h"
#include "progress/map_part.h"
#include "progress/sign_in_part.h"
#include "protocol/economy/activity.pb.h"
#include "tests/progress/progress_fixture.h"

namespace {

class Daily : public ProgressTest {
  protected:
    /// What the server knows of the gifts.
    void signedIn(int lastDay, bool today) {
        Activity::GetDailyCheckInListRsp reply;
        reply.set_last_checkin_day_index(lastDay);
        reply.set_have_checkin_today(today);
        server.put("GetDailyCheckInList", reply);
    }
    bool loadGifts() {
        bool loaded = false;
        SignInPart::ins().LoadSignInData([&] { loaded = true; });
        return stepUntil([&] { return loaded; });
    }
    /// A letter for each day: taken, open, next or locked.
    static std::string gifts() {
        std::string letters;
        // The value that giftOf returns is the index into "TONL", so the letters must stay in the
        // order of its enum.
        for (int day = 1; day <= 7; ++day) letters += "TONL"[static_cast<int>(SignInPart::ins().giftOf(day - 1, day))];
        return letters;
    }
    /// "yes" or "no", once it is answered.
    template <class Ask>
    std::string answerTo(Ask ask) {
        std::string answer;
        // Appends, so that a callback that runs twice shows as "yesyes"; settle() below gives a
        // second one time to come.
        ask([&](bool success) { answer += success ? "yes" : "no"; });
        EXPECT_TRUE(stepUntil([&] { return !answer.empty(); }));
        settle();
        return answer;
    }
};

TEST_F(Daily, SevenGiftsGoRound) {
    table("03_Sigin", R"({"ID": 1}, {"ID": 2}, {"ID": 3}, {"ID": 4}, {"ID": 5}, {"ID": 6}, {"ID": 7})");
    // With lastDay 3, three gifts are taken and the fourth is open, or next if today's is gone.
    // After 7 the round starts again, and 9 counts as 9 - 7 = 2 days taken.
    const struct {
        int lastDay;
        bool today;
        const char* gifts;
    } cases[] = {{0, false, "OLLLLLL"}, {3, false, "TTTOLLL"}, {3, true, "TTTNLLL"}, {7, false, "OLLLLLL"},
                 {7, true, "NLLLLLL"},  {1, true, "TNLLLLL"},  {9, false, "TTOLLLL"}};
    for (const auto& each : cases) {
        signedIn(each.lastDay, each.today);
        ASSERT_TRUE(loadGifts());
        EXPECT_EQ(gifts(), each.gifts) << each.lastDay << each.today;
    }
}

TEST_F(Daily, AGiftIsTakenOnceWhateverTheServerSays) {
    table("03_Sigin", R"({"ID": 1}, {"ID": 2}, {"ID": 3}, {"ID": 4}, {"ID": 5}, {"ID": 6}, {"ID": 7})");
    signedIn(6, false);
    ASSERT_TRUE(loadGifts());
    const auto take = [](auto finish) { SignInPart::ins().SignInDaily(7, finish); };

    Activity::DailyCheckInRsp refusal;
    refusal.mutable_resp_head()->set_code(14);
    server.put("DailyCheckIn", refusal);
    EXPECT_EQ(answerTo(take), "no");
    EXPECT_EQ(heard, "code14 ");
    EXPECT_EQ(gifts(), "TTTTTTO");

    // The server has booked it, but its answer is lost.
    server.take("DailyCheckIn");
    // The list now tells of the check-in although its reply is gone. The caller hears "no", yet
    // the gifts change, so the list is asked for again after a lost answer.
    signedIn(7, true);
    EXPECT_EQ(answerTo(take), "no");
    EXPECT_EQ(heard, "code14 toast48 ");
    EXPECT_EQ(gifts(), "NLLLLLL");

    signedIn(7, false);
    ASSERT_TRUE(loadGifts());
    server.put("DailyCheckIn", Activity::DailyCheckInRsp());
    EXPECT_EQ(answerTo(take), "yes");
    // The server's list still says 7 and not today, which would show as "OLLLLLL". The taken gift
    // therefore comes from the successful reply itself.
    EXPECT_EQ(gifts(), "TNLLLLL");
}

TEST_F(Daily, APieceLiesOnItsMapOrInTheBackpack) {
    const auto mapsOfServer = [&](Props::MapFragmentStatus second) {
        Props::GetUserMapListRsp reply;
        Props::GetUserMapItem& map = *reply.add_list();
        map.set_map_id(1);
        map.add_user_fragment()->set_id(41);
        map.mutable_user_fragment(0)->set_status(Props::Bind);
        map.add_user_fragment()->set_id(42);
        map.mutable_user_fragment(1)->set_status(second);
        server.put("GetUserMapList", reply);
    };
    MapPart& maps = MapPart::ins();
    mapsOfServer(Props::UnBind);
    PackagePart::ins().PackList.clear();
    answerTo([&](auto finish) { maps.InitMap(finish); });
    EXPECT_TRUE(maps.GetMapUnLock(1));
    // Piece 42 is missing on the map but is not in the backpack either, so there is nothing to
    // place and the map is not complete.
    EXPECT_FALSE(maps.MapTraverseBind() || maps.GetMapSate(1));

    const auto piece = std::make_shared<Props::PersonalPkgBase>();
    // The kind equals the id of the missing piece, which is how the backpack and the map are
    // matched.
    piece->mutable_pkg_content()->set_kind(42);
    piece->mutable_pkg_content()->set_amount(1);
    PackagePart::ins().PackList = {piece};
    EXPECT_TRUE(maps.MapTraverseBind());

    const auto place = [&](auto finish) { maps.UseMapFrament(1, 42, finish); };
    Props::PieceMapRsp refusal;
    refusal.mutable_resp_head()->set_code(14);
    server.put("PieceMap", refusal);
    EXPECT_EQ(answerTo(place), "no");
    EXPECT_TRUE(maps.MapTraverseBind());

    server.put("PieceMap", Props::PieceMapRsp());
    // Fetched before the piece is placed, so the check below fails if the part swaps in a new
    // record instead of changing this one.
    const MapPart::Map shown = maps.GetMapItem(1);
    EXPECT_EQ(answerTo(place), "yes");
    EXPECT_EQ(shown->user_fragment(1).status(), Props::Bind) << "screens share the record";
    EXPECT_TRUE(maps.GetMapSate(1));
    EXPECT_FALSE(PackagePart::ins().GetHaveFragment(42));
    EXPECT_EQ(heard, "");

    // The answer is lost: what the server has done shows all the same.
    maps.mapList.front()->mutable_user_fragment(1)->set_status(Props::UnBind);
    // The piece was set back to unbound by hand above. After the lost answer the map is complete
    // again, which can come only from the server's new list.
    server.take("PieceMap");
    mapsOfServer(Props::Bind);
    EXPECT_EQ(answerTo(place), "no");
    EXPECT_TRUE(maps.GetMapSate(1));
    EXPECT_EQ(heard, "toast48 ");
}

}  // namespace
