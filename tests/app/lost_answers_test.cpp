/*
 * Lets the server carry out a request and cuts off its answer, then checks that the client still
 * arrives at what is true on the server. The fixture first grants the account whatever the tests
 * spend or collect and only then runs the client's loading steps, so both sides start out equal.
 * Most actions go through lose(), which orders the fault for one call and performs the action.
 * Where the result shows in a part of the client, the test steps until that part has it.
 */
#include "account/login_part.h"
#include "account/social_login.h"
#include "account/social_part.h"
#include "core/startup/app_link.h"
#include "economy/invite/x_coin_part.h"
#include "economy/rewards/goods_describe_ctrl.h"
#include "economy/sdk/invitation_link.h"
#include "economy/shop/exchange_coin_ctrl.h"
#include "lobby/daily/daily_spin_ctrl.h"
#include "lobby/panels.h"
#include "localserver/players/friends.h"
#include "localserver/players/invitation_codes.h"
#include "localserver/players/network_accounts.h"
#include "localserver/players/seasons.h"
#include "progress/map_part.h"
#include "progress/season_part.h"
#include "progress/segment_part.h"
#include "progress/sign_in_part.h"
#include "tests/app/rewards_fixture.h"

namespace {

using namespace HotFixProject::Controller;
using localserver::World;

/// The server does what it is asked for, and its answer never comes: the client learns from it what is true.
class LostAnswers : public Rewards {
  protected:
    LostAnswers() {
        registerLobbyPanels();
        grant([this](World& world) {
            localserver::give(world, uid, localserver::Currency::coins, 50'000);
            localserver::give(world, uid, localserver::Currency::diamonds, 5'000);
            localserver::give(world, uid, localserver::Currency::wool, 5'000);
            for (const int item : {Piece, MapPiece, Glasses}) localserver::giveItems(world, uid, item, 40);
            localserver::addExperience(world, uid, 100);
            // Day 2 is noted as the last check-in, so the test below can sign in for day 3.
            localserver::setNote(world, uid, "check-in day", 2);
            localserver::countToday(world, uid, "spins");
            localserver::setNote(world, uid, "invitation wool", 30);
            // The row carries the start of the running season, so its 500 points count for this
            // one and a season reward waits to be collected.
            world.database.run("INSERT INTO seasons (uid, start, exp) VALUES (?, ?, 500)", uid,
                               localserver::currentSeason(world).last_start);
            friend_ = localserver::accountOf(world, "a friend", "us");
        });
        // These steps load the client's parts. They come after the grant, for otherwise the client
        // would start with the account as it was before.
        for (const char* step : {"SignIn", "PropFragment", "AvatarStorePart::UpdateAvatarList", "SeasonInfo",
                                 "SegmentInfo", "GetMapInfo", "SocialInfo", "XCoinPart::Init", "DailyTimeInfo"})
            run(step);
    }

    // The fault has to be in place before the action sends its request.
    void lose(const char* rpc, const std::function<void()>& act) {
        server->faults().order({.on = rpc, .how = localserver::Fault::How::cut});
        go(rpc, act);
    }
    template <class Panel>
    engine::Node& open() {
        const auto panel = panels.Open<Panel>();
        // The node is handed out only after the panel's Init is over, because callers look up its
        // children at once.
        EXPECT_TRUE(stepUntil([&] { return panel->State == HotFixProject::Manager::UIState::InitOver; }));
        return *panel->gameObject;
    }
    // Runs the button's click handler directly, without any touch, so neither the place nor the
    // cover of the button matters.
    static void press(engine::Node& button) { Util_Button::onClick(button.need<engine::Button>()); }

    /// Logs in to a social account, as the phone does it.
    void logInTo(Sso::LoginMethodType network, const std::string& name, std::int64_t owner = 0) {
        // With owner 0 the social account stays untied; otherwise it is tied to that player first.
        // The token is left with the SDK, where the client's own login picks it up.
        grant([&](World& world) {
            const auto account = localserver::logInTo(world, network, name);
            if (owner) localserver::tie(world, *account, owner);
            SDK::socialLoginOf(network)->token = localserver::tokenOf(world, *account);
        });
    }

    // The constructor grants 40 of each of the first three. Bow is not among them, as it is bought
    // in a test.
    static constexpr int Piece = 2102, MapPiece = 41011, Glasses = 14020, Bow = 14003;
    std::int64_t friend_ = 0;
};

TEST_F(LostAnswers, WhatWasBoughtOrGrantedIsThere) {
    // If both sides differed already here, a difference after a lost answer would prove nothing.
    ASSERT_EQ(believed(), real());
    lose("BuyProps", [] { PropPart::ins().BuyProp(102, 1); });
    for (const int row : {1013, 10011, Bow}) lose("StoreBuy", [=] { buy(row, 0); });
    lose("GetPropsFromPieces", [this] {
        engine::Node& pieces = open<GoodsDescribeCtrl>();
        // The panel has to be told which piece it describes before its compound button is pressed.
        panels.OnMessage<GoodsDescribeCtrl>(GoodsDescribeCtrl::PropFragment, PackagePart::ins().LookPackgeInfo(Piece));
        press(pieces.at("compound1"));
    });
    lose("Exchange", [this] {
        press(open<ExchangeCoinCtrl>().at("fbg/ScrollView/Viewport/Content").children().front()->at("buy"));
    });
    lose("CreateTurntableEvent", [this] { press(open<DailySpinCtrl>().at("DailySpinMenu/btn_spin")); });
    lose("DailyCheckIn", [] { SignInPart::ins().SignInDaily(3, [](bool) {}); });
    // The answer with its callback may be lost, so the wait looks at the part's own state. The
    // same goes for the rewards below.
    EXPECT_TRUE(stepUntil([] { return SignInPart::ins().SignedIn(); }));
    lose("ReceiveLevelReward", [] { SegmentPart::ins().GetSegmentReword(SegmentPart::ins().SegmentReworadList[0]); });
    EXPECT_TRUE(stepUntil([] { return SegmentPart::ins().SegmentReworadList[0]->received(); }));
    lose("ReceiveGameSeasonReward", [] { SeasonPart::ins().ReciveReward(-1, [](bool) {}); });
    EXPECT_TRUE(stepUntil([] { return !SeasonPart::ins().prizeWaits(); }));
}

TEST_F(LostAnswers, WhatThePlayerIsAndWearsShows) {
    lose("DressUpAvatarDress", [this] {
        // A lost answer reaches the callback as an empty reply, and loading the avatar again is
        // then what brings the glasses to light.
        AvatarStorePart::ins().ChangePart(Glasses, [](const auto& reply) {
            if (!reply) AvatarStorePart::ins().InitUserAvatar();
        });
    });
    // Chooses whichever value is not set now, 2 for 1 and otherwise 1, so that there is a change
    // to be seen.
    lose("UpdateAccountBasicInfo", [] { UserPart::SetGender(UserPart::userinfo->basic_info().gender() == 1 ? 2 : 1); });
    lose("UpdateGameDoll", [] { AvatarPart::ins().SetGameDoll(10005, [](bool) {}); });
    lose("UpdateDisplayName", [] { UserPart::Renamer("Noah", [](bool) {}); });

    // Following and unfollowing are the same call, so one order covers both. The friend has to be
    // in the list before he can be unfollowed, because his info is read from there.
    server->faults().order({.on = "GameBuddyOpt", .how = localserver::Fault::How::cut, .times = 2});
    SocialPart::ins().FollowFriend(friend_);
    EXPECT_TRUE(stepUntil([this] { return SocialPart::ins().findFriend(friend_) != nullptr; }));
    SocialPart::ins().UnfollowFriend(SocialPart::ins().findFriend(friend_)->info);
    EXPECT_TRUE(stepUntil([this] { return SocialPart::ins().findFriend(friend_) == nullptr; }));
}

TEST_F(LostAnswers, APieceLiesOnItsMap) {
    lose("PieceMap", [] { MapPart::ins().UseMapFrament(1, MapPiece, [](bool) {}); });
    // Both must hold: the map is unlocked, and it no longer offers to take a piece.
    EXPECT_TRUE(stepUntil([] { return MapPart::ins().GetMapUnLock(1) && !MapPart::ins().GetMapCanBind(1); }));
}

TEST_F(LostAnswers, AnInstalledInvitationIsBoundOnce) {
    std::string code;
    grant([&](World&) { code = localserver::invitationCodeOf(friend_); });
    SDK::Firebase::Init();
    // The code arrives as it would from the phone, as a message of the firebase link. Only then
    // does CheckAutoBand() have something to bind.
    nyFramework::nyNative::SendToGame(R"({"key": "firebase", "method": "onlinkinfo", "invite": ")" + code + R"("})");
    lose("BindUserInvtCode", [] { XCoinPart::ins().CheckAutoBand(); });
    EXPECT_TRUE(stepUntil([&] { return XCoinPart::ins().BindCode() == code; }));
    nyFramework::nyNative::SendToGame(R"({"key": "firebase", "method": "onlinkinfo", "invite": ""})");
}

TEST_F(LostAnswers, ABoundAccountIsNotOfferedOnceMore) {
    logInTo(Sso::LmtFacebook, "Mia");
    lose("BindAccount", [] { LoginPart::ins().BindAccount(Sso::LmtFacebook, {}); });
    // The account was tied to nobody, so it can become this player's own, and the SDK has to
    // report it as bound even without the answer.
    EXPECT_TRUE(stepUntil(SDK::isFacebook));
}

TEST_F(LostAnswers, WhoWasMovedToAnotherAccountStartsAnew) {
    // This account already belongs to the friend, so binding it does not add a login but moves the
    // player to the friend's uid.
    logInTo(Sso::LmtGoogle, "Noah", friend_);
    // GameInit is replaced by a recorder, so the new start is noted but not carried out. The value
    // -1 means that it has not been called yet.
    int stage = -1;
    AppLink::instance().GameInit = [&](int from, const auto&) { stage = from; };
    server->faults().order({.on = "BindAccount", .how = localserver::Fault::How::cut});
    LoginPart::ins().BindAccount(Sso::LmtGoogle, {});
    EXPECT_TRUE(stepUntil([&] { return stage >= 0; }));
    EXPECT_EQ(stage, 1) << "from the sign-in on, as if the answer had come";
    EXPECT_EQ(UserPart::Uid, friend_);
}

}  // namespace
