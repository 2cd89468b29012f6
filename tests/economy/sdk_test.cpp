/*
 * Plays the phone's part in tests of the SDK classes: notices go in as JSON through
 * nyNative::SendToGame, and the tests look at the goods, listener calls and film requests that
 * follow. The offers for a first purchase and for rating are driven by setting player data and
 * preferences, the upload by a sender given as a function. Coffer, AppLovin, PaymentLink and
 * FirstPayPart keep state that outlives a test, so each test sets the part it depends on. Nothing
 * here waits for frames: what a call does has to be visible once it returns.
 */
#include <gtest/gtest.h>

#include "account/timer_part.h"
#include "account/user_part.h"
#include "core/hub/native_bridge.h"
#include "core/startup/payment_link.h"
#include "economy/sdk/app_lovin.h"
#include "economy/sdk/coffer.h"
#include "economy/sdk/first_pay_part.h"
#include "economy/sdk/object_storage_manager.h"
#include "engine/host/host_bridge.h"
#include "tests/support/content_fixture.h"

namespace {

using nyFramework::nyNative;

TEST(Coffer, TakesTheGoodsThatItCanRead) {
    SDK::Coffer::Init();
    // Sends the same goods under a given channel list and returns channel and name of what
    // goodsList then holds. "no price" has neither gPrice nor ticket and must be left out.
    const auto listed = [](const std::string& channels) {
        nyNative::SendToGame(R"({"key": "coffer", "method": "init_goods", "channels": )" + channels + R"(,
            "7": [{"name": "a", "goodsId": 1, "gPrice": "$1", "ticket": "10"}, {"name": "no price", "goodsId": 2},
                  {"name": "b", "goodsId": 3, "gPrice": "$2", "ticket": "20"}],
            "3": [{"name": "c", "goodsId": 4, "gPrice": "$3", "ticket": "30"}]})");
        std::string names;
        for (const SDK::Goods& goods : SDK::Coffer::goodsList) names += std::to_string(goods.channel_id) + goods.name;
        return names;
    };
    EXPECT_EQ(listed("[7, 3]"), "7a7b3c");
    // "abc" is no channel number and 5 has no goods, so both are skipped. The order comes from the
    // channel list, not from the order of the keys in the JSON.
    EXPECT_EQ(listed(R"([3, "abc", 5, 7])"), "3c7a7b");
    // A new list replaces the old one, so no channels leave nothing of the goods from the calls
    // before.
    EXPECT_EQ(listed("[]"), "");

    // isPay belongs to a shared instance and is cleared first, so that only buying the empty goods
    // could have set it.
    PaymentLink::instance().isPay = false;
    SDK::Coffer::Buy({});
    EXPECT_FALSE(PaymentLink::instance().isPay);
}

TEST(AppLovin, TellsAllListenersWhenAFilmIsReady) {
    SDK::AppLovin::Init();
    std::string heard;
    // The listener that throws is registered first; the good one must be told all the same.
    SDK::AppLovin::ADListener("broken", [](bool) { throw std::runtime_error("broken"); });
    SDK::AppLovin::ADListener("good", [&](bool ready) { heard += ready ? "ready " : "gone "; });
    // Four notices must give the good listener one true and one false, so two of them pass without
    // a call.
    for (const char* notice : {"onadloaded", "onadclicked", "onaddisplayed", "something"})
        nyNative::SendToGame(R"({"key": "applovin", "method": ")" + std::string(notice) + R"("})");
    EXPECT_EQ(heard, "ready gone ");
    // The listener refers to the local string, so an empty function takes its place under the same
    // name before the string is gone.
    SDK::AppLovin::ADListener("good", {});
}

TEST(AppLovin, PlaysOneFilmAtATime) {
    // Counts the showad messages. The host bridge takes ownership of the phone, so the counter
    // stays outside, where the test can read it.
    struct Phone final : engine::SilentHost {
        explicit Phone(int& asked) : films(asked) {}
        void send(const Message& message) override { films += message.method == "showad"; }
        int& films;
    };
    int films = 0;
    engine::HostBridge::setInstance(std::make_unique<Phone>(films));
    SDK::AppLovin::Init();
    const auto tell = [](const std::string& notice) {
        nyNative::SendToGame(R"({"key": "applovin", "method": ")" + notice + R"("})");
    };
    tell("onadloaded");
    // Only one film has been loaded, so the second request must not reach the phone even though
    // nothing has confirmed the first.
    for (const int film : {1, 6}) SDK::AppLovin::ShowAD(film);
    EXPECT_EQ(films, 1) << "the phone has not told yet that it plays";
    // Shown, closed and loaded again: after this round the next request goes through.
    for (const char* notice : {"onaddisplayed", "onadhidden", "onadloaded"}) tell(notice);
    SDK::AppLovin::ShowAD(6);
    EXPECT_EQ(films, 2);
    // The phone refers to the local counter and has to go before it does.
    engine::HostBridge::setInstance(nullptr);
}

// A player with fresh, empty data. FirstPayPart is shared between tests, so its reward flag is put
// back here.
class FirstPurchase : public ContentTest {
  protected:
    FirstPurchase() {
        UserPart::Uid = 7;
        UserPart::userinfo = std::make_shared<Common::UserInfo>();
        FirstPayPart::ins().reward = false;
    }
    static Common::GameInfo& games() { return *UserPart::userinfo->mutable_extend_info()->mutable_game_status(); }
    // The preference holds nanoseconds as text: at second 1000, shown 60 seconds ago is written as
    // 940000000000.
    static void shownSecondsAgo(std::int64_t seconds) {
        engine::Preferences::set("firstpaypanelopen",
                                 std::to_string((TimerPart::SERVICE_TIME_SECOND() - seconds) * 1'000'000'000));
    }
};

TEST_F(FirstPurchase, IsOfferedAfterAMatchAndThenOnceADay) {
    FirstPayPart& part = FirstPayPart::ins();
    EXPECT_FALSE(part.OpenFirstPayPanel());
    games().set_game_played(1);
    EXPECT_TRUE(part.OpenFirstPayPanel());
    EXPECT_FALSE(part.OpenFirstPayPanel());
    // This is 86340 seconds, a minute short of a day, which leaves room for the clock to move on
    // during the test. A full 86400 seconds are enough.
    shownSecondsAgo(86400 - 60);
    EXPECT_FALSE(part.OpenFirstPayPanel());
    shownSecondsAgo(86400);
    EXPECT_TRUE(part.OpenFirstPayPanel());
    // The time alone would allow the panel again, so the refusal can only come from the reward.
    shownSecondsAgo(86400);
    part.reward = true;
    EXPECT_FALSE(part.OpenFirstPayPanel());
}

TEST_F(FirstPurchase, PlayersWithStarsAreAskedToRateUntilTheyHaveClosedThat) {
    // 18 stars are the first that count, 17 are still too few.
    games().set_starts_earned(17);
    EXPECT_FALSE(FirstPayPart::ins().OpenEvaluatePanel());
    games().set_starts_earned(18);
    EXPECT_TRUE(FirstPayPart::ins().OpenEvaluatePanel());
    // The stars stay at 18, so it is this preference that ends the asking.
    engine::Preferences::set(FirstPayPart::openevaluatepanel, 1);
    EXPECT_FALSE(FirstPayPart::ins().OpenEvaluatePanel());
}

TEST(ObjectStorage, SendsEachFileOnce) {
    const TempFolder folder("upload");
    folder.write("a", "1");
    folder.write("b", "2");
    std::string sent, results;
    // Throwing for the contents of b stands for an upload that fails; the storage has to turn that
    // into a "no".
    ObjectStorageManager storage([&](const std::string& name, const std::string& contents) {
        if (contents == "2") throw std::runtime_error("no room");
        sent += name + "=" + contents + " ";
    });
    const auto note = [&](bool success) { results += success ? "yes " : "no "; };
    // The further requests are made inside the callback of the first, while a still counts as
    // being sent. Four requests give three results, since the repeated one for a goes unanswered.
    storage.Uploading(folder.path / "a", "x", [&](bool success) {
        note(success);
        storage.Uploading(folder.path / "a", "x", note);  // still on its way
        storage.Uploading(folder.path / "b", "y", note);
        storage.Uploading(folder.path / "missing", "z", note);
    });
    EXPECT_EQ(sent, "x=1 ");
    EXPECT_EQ(results, "yes no no ");
    // a has been sent by now and goes out again under its new name, made of the given prefix, the
    // folder's name and its own. The failure of b must not escape from here.
    storage.UploadFloder(folder.path, "all");
    EXPECT_EQ(sent, "x=1 all/" + folder.path.filename().string() + "/a=1 ");
}

}  // namespace
