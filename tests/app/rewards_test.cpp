/*
 * Plays through ways in which a player gains or pays something, and checks after each that client
 * and server agree. The acts go through go(), and since one test keeps one account, each act
 * starts from what the former left. The second test books rewards on the server first and then
 * disturbs their showing, so that losing one or counting it twice would be seen. The third presses
 * rival buttons without a frame between them and expects a single effect.
 */
#include "account/account_link.h"
#include "account/timer_part.h"
#include "core/hub/input_manage.h"
#include "economy/invite/x_coin_part.h"
#include "economy/owned/read_again.h"
#include "economy/rewards/goods_describe_ctrl.h"
#include "economy/sdk/first_pay_part.h"
#include "economy/shop/exchange_coin_ctrl.h"
#include "progress/sign_in_part.h"
#include "protocol/economy/activity.pb.h"
#include "protocol/socket/sys_classify_activity_nty.pb.h"
#include "tests/app/rewards_fixture.h"

namespace {

using namespace HotFixProject::Controller;

TEST_F(Rewards, AfterEachTheClientOwnsWhatTheServerSays) {
    grant([this](localserver::World& world) {
        localserver::give(world, uid, localserver::Currency::coins, 50'000);
        localserver::give(world, uid, localserver::Currency::diamonds, 1'000);
    });
    // The grant reached only the server, so the client has to read it before both sides can start
    // out equal.
    bool read = false;
    UserPart::RefreshUserInfo([&](bool success) { read = success; });
    ASSERT_TRUE(stepUntil([&] { return read; }));
    ASSERT_EQ(believed(), real());

    constexpr int Coins = 1, Diamonds = 5;
    go("a pack of boosters for coins", [] { PropPart::ins().BuyProp(102, Coins); });
    go("a pack of boosters for diamonds", [] { PropPart::ins().BuyProp(200, Diamonds); });
    // Which booster is offered depends on the server's day, so the row is computed rather than
    // written down.
    go("today's booster", [] { buy(StorePart::boostersOf(TimerPart::getServerAllDay()).front(), 0); });
    for (const int box : {1013, 1014, 1015, 1016, 1025, 1026}) go("box " + std::to_string(box), [=] { buy(box, 0); });
    go("a head", [] { buy(10011, 0); });
    go("boosters made of pieces", [this] {
        panels.Open<GoodsDescribeCtrl>();
        panels.OnMessage<GoodsDescribeCtrl>(GoodsDescribeCtrl::PropFragment, PackagePart::ins().LookPackgeInfo(2102));
        const auto panel = panels.GetCtrl<GoodsDescribeCtrl>(false);
        // A failed ASSERT leaves only this lambda. go() still waits afterwards, finds the server
        // unchanged and fails under its own name too.
        ASSERT_TRUE(stepUntil([&] { return panel->State == HotFixProject::Manager::UIState::InitOver; }));
        Util_Button::onClick(panel->gameObject->at("compound2").need<engine::Button>());
    });
    go("coins for diamonds", [this] {
        const auto panel = panels.Open<ExchangeCoinCtrl>();
        ASSERT_TRUE(stepUntil([&] { return panel->State == HotFixProject::Manager::UIState::InitOver; }));
        const auto& offers = panel->gameObject->at("fbg/ScrollView/Viewport/Content").children();
        Util_Button::onClick(offers.front()->at("buy").need<engine::Button>());
    });
    go("the gift of the day", [] { SignInPart::ins().SignInDaily(0, [](bool) {}); });
    go("a film", [this] { watchFilm(1); });
    go("a friend's code", [this] {
        grant([](localserver::World& world) { localserver::accountOf(world, "a friend", "us"); });
        run("XCoinPart::Init");
        XCoinPart::ins().BindUserCode("7PU", {});
    });
}

TEST_F(Rewards, WhatIsNotSeenCountsAllTheSame) {
    // Books seven of each item on the server and returns the list without telling the client,
    // which learns of it through showRewards(). Item 4003 lies among the ids that real() counts as
    // 1, so its seven show as 1.
    const auto granted = [this] {
        localserver::RewardList list;
        grant([&](localserver::World& world) {
            for (const int item : {1, 5, 6, 104, 2104, 4003}) localserver::reward(world, uid, item, 7, list);
        });
        return list;
    };
    go("one that waited for another popup, closed before its window has loaded", [&] {
        // The first ClosePop() takes away the popup in front, the second the reward behind it. No
        // frame passes between them, so the window has no time to load.
        PopManager::ins().ShowPop("FirstPayCtrl", 1);
        showRewards(granted());
        PopManager::ins().ClosePop();
        PopManager::ins().ClosePop();
    });
    panels.Init();
    go("one closed before the window has loaded, and the next", [&] {
        showRewards(granted());
        showRewards(granted());
        // Only one of the two is closed here; the other is left for collecting(). Both count,
        // which makes 14 of item 104.
        PopManager::ins().ClosePop();
    });
    go("closed while the coins fall", [&] {
        showRewards(granted());
        const auto window = panels.GetCtrl<GoodsCtrl>(false);
        ASSERT_TRUE(stepUntil([&] { return window->gameObject && window->gameObject->at("coin").shown(); }));
        InputManage::pressed(true, false);
    });
    go("three at once, of which only the first and the last are shown", [&] {
        // The one in the middle counts too: item 104 must grow by 21, not by 14.
        for (int i = 0; i < 3; ++i) showRewards(granted());
    });
    go("read from the server while it is shown", [&] {
        showRewards(granted());
        // The answer already contains the reward that is on show. Adding it once more would make
        // 14 of item 104 out of 7.
        UserPart::RefreshUserInfo();
    });
    go("a spin ticket that waits while midnight tells the free spins", [&] {
        localserver::RewardList ticket;
        grant(
            [&](localserver::World& world) { localserver::reward(world, uid, localserver::spin_tickets, 1, ticket); });
        // Booked before the question, the ticket is already in the answer that tells the free
        // spins. The box is made before that answer and shown after it, and must not add the
        // ticket again.
        const auto box = std::make_shared<RewardBox>(ticket);
        bool told = false;
        DailySpinPart::ins().GetDailyTimeInfo([&] { told = true; });
        ASSERT_TRUE(stepUntil([&] { return told; }));
        showRewards(box);
    });
    go("told with the price of the next", [&] {
        int bought = 0;
        for (const int box : {1013, 1014, 1015})
            StorePart::BuyStore(0, DataManager::GetConfig<Config::data_04_Store>(box),
                                [&](bool done) { bought += done; });
        ASSERT_TRUE(stepUntil([&] { return bought == 3; }));
    });
    go("told after it has been read", [this] {
        constexpr int FirstPurchase = 1027;
        Activity::GetFirstOrderRewardRsp present;
        present.mutable_rsp_head();
        grant([&](localserver::World& world) {
            localserver::reward(world, uid, FirstPurchase, 1, *present.mutable_reward_items());
        });
        readOwnedAgain();
        // Once both agree, the reading has brought the present. The notice then tells of the same
        // items a second time.
        ASSERT_TRUE(stepUntil([&] { return believed() == real(); }));
        PushRoutes::Notice notice;
        notice.set_classify(Proto::SysClassifyActivityNty::SncFirstOrderReward);
        notice.set_content(present.SerializeAsString());
        FirstPayPart::ins().OnServieceMeg(notice);
    });
    go("the lobby is left", [&] {
        showRewards(granted());
        showRewards(granted());
        PopManager::ins().Clear();
        panels.Init();
    });
}

/// Two fingers, or a hasty one: while the server thinks about the one, the other asks for nothing.
TEST_F(Rewards, OfTwoButtonsForTheSameThingOneCounts) {
    grant([this](localserver::World& world) {
        localserver::give(world, uid, localserver::Currency::coins, 50'000);
        localserver::give(world, uid, localserver::Currency::diamonds, 1'000);
        localserver::giveItems(world, uid, 2102, 100);
    });
    run("SignIn");
    run("PropFragment");
    // The second press must not even be refused by the server: a code that would be shown to the
    // player fails the test.
    AccountLink::instance().toastOfCode = [](int code) { ADD_FAILURE() << "refused with " << code; };
    const auto press = [](engine::Node& button) { Util_Button::onClick(button.need<engine::Button>()); };
    // The panel's type travels in an empty object, because a lambda's template argument is awkward
    // to name at the call. EXPECT is used since ASSERT cannot leave a function that returns a
    // value.
    const auto open = [this]<class Panel>(std::type_identity<Panel>) -> engine::Node& {
        const auto panel = panels.Open<Panel>();
        EXPECT_TRUE(stepUntil([&] { return panel->State == HotFixProject::Manager::UIState::InitOver; }));
        return *panel->gameObject;
    };
    const auto change = [&](const std::string& way, const std::string& what, const std::function<void()>& act) {
        const double before = real()[what];
        go(way, act);
        return real()[what] - before;
    };

    EXPECT_EQ(change("pieces for one and for all", "item 2102",
                     [&] {
                         engine::Node& view = open(std::type_identity<GoodsDescribeCtrl>());
                         panels.OnMessage<GoodsDescribeCtrl>(GoodsDescribeCtrl::PropFragment,
                                                             PackagePart::ins().LookPackgeInfo(2102));
                         for (const char* button : {"compound1", "compound2"}) press(view.at(button));
                     }),
              -5);
    EXPECT_EQ(change("both exchanges", "diamonds",
                     [&] {
                         engine::Node& view = open(std::type_identity<ExchangeCoinCtrl>());
                         for (const auto& offer : view.at("fbg/ScrollView/Viewport/Content").children())
                             press(offer->at("buy"));
                     }),
              -20);
    // One pack brings 3; if both currencies had been taken, it would be 6.
    EXPECT_EQ(change("a pack of boosters for coins and for diamonds", "item 102",
                     [] {
                         for (const int currency : {1, 5}) PropPart::ins().BuyProp(102, currency);
                     }),
              3);
    // One box changes the coins by -250, though the client names a price of 0.
    EXPECT_EQ(change("a box, tapped twice", "coins",
                     [] {
                         for (int tap = 0; tap < 2; ++tap) buy(1013, 0);
                     }),
              50 - 300);
}

}  // namespace
