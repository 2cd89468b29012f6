#include <functional>
#include <map>
#include <string>

#include "account/timer_part.h"
#include "app/links.h"
#include "core/hub/input_manage.h"
#include "core/hub/native_bridge.h"
#include "economy/avatar/avatar_frame_part.h"
#include "economy/avatar/avatar_part.h"
#include "economy/avatar/avatar_store_part.h"
#include "economy/invite/x_coin_part.h"
#include "economy/owned/package_part.h"
#include "economy/owned/prop_part.h"
#include "economy/owned/read_again.h"
#include "economy/rewards/goods_ctrl.h"
#include "economy/rewards/goods_describe_ctrl.h"
#include "economy/sdk/app_lovin.h"
#include "economy/sdk/first_pay_part.h"
#include "economy/shop/exchange_coin_ctrl.h"
#include "economy/shop/store_part.h"
#include "engine/elements/controls.h"
#include "localserver/players/items.h"
#include "localserver/players/rewards.h"
#include "net/clients/phone.h"
#include "progress/sign_in_part.h"
#include "progress/steps.h"
#include "protocol/economy/activity.pb.h"
#include "protocol/socket/sys_classify_activity_nty.pb.h"
#include "tests/support/signed_in_player.h"
#include "ui/touch/util_button.h"

namespace {

using namespace HotFixProject::Controller;

/// All that a player owns, as text, so that a difference can be read.
using Owned = std::map<std::string, double>;

class Rewards : public SignedInPlayer {
  protected:
    Rewards() {
        fillLinks();
        registerProgressSteps();
        for (const char* step : {"SiginInfo", "PropInfo", "PropFragment", "GetAvatarInfo", "GetStorBuyAmout",
                                 "AvatarFramePart::LoadFramesInfo", "AvatarFramePart::LoadMedalsInfo",
                                 "AvatarStorePart::UpdateAvatarList"})
            run(step);
    }
    ~Rewards() override { StartupSteps::instance().clear(); }

    /// As the client believes.
    static Owned believed() {
        Owned owned{{"coins", UserPart::Coin()}, {"diamonds", UserPart::Diamond()}, {"wool", UserPart::XCoin()}};
        const PropInfo& props = PropPart::ins().propInfo;
        for (const auto* list :
             {&props.prop_jin_list, &props.prop_yin_list, &props.prop_tong_list, &props.prop_zi_list})
            for (const PropData& prop : *list) note(owned, prop.id, prop.number);
        for (const auto& entry : PackagePart::ins().PackList)
            note(owned, entry->pkg_content().kind(), entry->pkg_content().amount());
        for (const int head : AvatarPart::ins().avatarlist)
            if (head > LastFreeHead) note(owned, head, 1);
        for (const auto& frame : AvatarFramePart::ins().FrameList) note(owned, frame.avatar_frame_id(), 1);
        for (const auto& [part, item] : AvatarStorePart::ins().part_dict) note(owned, part, 1);
        return owned;
    }
    /// As it is.
    Owned real() {
        localserver::World& world = server->world();
        const std::lock_guard lock(world.mutex);
        const Common::BalanceInfo balance = localserver::balanceOf(world, uid);
        Owned owned{
            {"coins", balance.user_coin()}, {"diamonds", balance.user_diamond()}, {"wool", balance.user_wool()}};
        for (const auto range : {localserver::props, localserver::prop_pieces, localserver::map_pieces,
                                 localserver::heads, localserver::dolls, localserver::frames, localserver::clothes})
            for (const auto& [item, count] : localserver::itemsIn(world, uid, range)) {
                const bool counted = item < 3000 || item > 40000;
                if (item > LastFreeHead || item < localserver::heads.first) note(owned, item, counted ? count : 1);
            }
        return owned;
    }
    static void note(Owned& owned, int item, int count) {
        if (count != 0) owned["item " + std::to_string(item)] = count;
    }

    /// Collects what the reward window shows; false once it is gone.
    bool collecting() {
        if (!panels.CheckOpen<GoodsCtrl>()) return false;
        const auto& window = panels.GetCtrl<GoodsCtrl>(false)->gameObject;
        if (window && window->at("panel/Button").shown())
            Util_Button::onClick(window->at("panel/Button").need<engine::Button>());
        return true;
    }

    /// Something happens, and afterwards the client knows exactly what the player has.
    void go(const std::string& way, const std::function<void()>& act) {
        const Owned before = real();
        act();
        EXPECT_TRUE(stepUntil([&] { return !collecting() && real() != before && believed() == real(); }, .1f)) << way;
        EXPECT_EQ(believed(), real()) << way;
    }
    static void buy(int row, std::size_t price) {
        StorePart::BuyStore(price, DataManager::GetConfig<Config::data_04_Store>(row));
    }
    /// As a phone shows it: the server books the gift, and then the game hears of it.
    void watchFilm(int advert) {
        const auto tell = [](const std::string& notice) {
            nyFramework::nyNative::SendToGame(R"({"key": "applovin", "method": ")" + notice + R"("})");
        };
        SDK::AppLovin::Init();
        tell("onadloaded");
        SDK::AppLovin::ShowAD(advert);
        Phone::OpenFilmReq request;
        request.set_advert(advert);
        std::shared_ptr<Phone::OpenFilmRsp> film;
        GClientPhone::OpenFilm(request, [&](const auto& reply) { film = reply; });
        ASSERT_TRUE(stepUntil([&] { return film != nullptr; }));
        server.wind(film->seconds() * 1000);
        Phone::EndFilmReq end;
        end.set_showing(film->showing());
        GClientPhone::EndFilm(end, [tell](const auto&) { tell("onuserrewarded"); });
    }
    void grant(const std::function<void(localserver::World&)>& change) {
        const std::lock_guard lock(server->world().mutex);
        change(server->world());
    }

    static constexpr int LastFreeHead = 10010;
    const std::int64_t uid = UserPart::Uid;
};

TEST_F(Rewards, AfterEachTheClientOwnsWhatTheServerSays) {
    grant([this](localserver::World& world) {
        localserver::give(world, uid, localserver::Currency::coins, 50'000);
        localserver::give(world, uid, localserver::Currency::diamonds, 1'000);
    });
    bool read = false;
    UserPart::RefreshUserInfo([&](bool success) { read = success; });
    ASSERT_TRUE(stepUntil([&] { return read; }));
    ASSERT_EQ(believed(), real());

    constexpr int Coins = 1, Diamonds = 5;
    go("a pack of boosters for coins", [] { PropPart::ins().BuyProp(102, Coins); });
    go("a pack of boosters for diamonds", [] { PropPart::ins().BuyProp(200, Diamonds); });
    go("today's booster", [] { buy(StorePart::boostersOf(TimerPart::getServerAllDay()).front(), 0); });
    for (const int box : {1013, 1014, 1015, 1016, 1025, 1026}) go("box " + std::to_string(box), [=] { buy(box, 0); });
    go("a head", [] { buy(10011, 0); });
    go("boosters made of pieces", [this] {
        panels.Open<GoodsDescribeCtrl>();
        panels.OnMessage<GoodsDescribeCtrl>(GoodsDescribeCtrl::PropFragment, PackagePart::ins().LookPackgeInfo(2102));
        const auto panel = panels.GetCtrl<GoodsDescribeCtrl>(false);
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
    const auto granted = [this] {
        localserver::RewardList list;
        grant([&](localserver::World& world) {
            for (const int item : {1, 5, 6, 104, 2104, 4003}) localserver::reward(world, uid, item, 7, list);
        });
        return list;
    };
    go("one closed before the window has loaded, and the next", [&] {
        showRewards(granted());
        showRewards(granted());
        PopManager::ins().ClosePop();
    });
    go("closed while the coins fall", [&] {
        showRewards(granted());
        const auto window = panels.GetCtrl<GoodsCtrl>(false);
        ASSERT_TRUE(stepUntil([&] { return window->gameObject && window->gameObject->at("coin").shown(); }));
        InputManage::pressed(true, false);
    });
    go("three at once, of which only the first and the last are shown", [&] {
        for (int i = 0; i < 3; ++i) showRewards(granted());
    });
    go("read from the server while it is shown", [&] {
        showRewards(granted());
        UserPart::RefreshUserInfo();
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

}  // namespace
