/*
 * Checks the lobby's main panels from the player's side: seats and bets, binding an account, the
 * home pages and their locks, the ladder, the end of a season and the frame around them. Tests set
 * the shared parts or tell a local server its replies, open a panel through the Lobby fixture,
 * press buttons and read the nodes. Whatever needs loading or an answer is awaited with stepUntil,
 * while a check directly after a press or an event covers what must hold at once. Where a reply is
 * left out on purpose, the test shows how a panel recovers from a request that failed.
 */
#include <cmath>

#include "account/login_part.h"
#include "account/social_login.h"
#include "account/user_part.h"
#include "board/session/game_part.h"
#include "core/content/text_manage.h"
#include "core/hub/input_manage.h"
#include "core/settings/settings.h"
#include "engine/elements/controls.h"
#include "engine/elements/text.h"
#include "lobby/frame/binding_facebook_ctrl.h"
#include "lobby/frame/home_ctrl.h"
#include "lobby/frame/main_ctrl.h"
#include "lobby/ladder/segment_ctrl.h"
#include "lobby/ladder/settle_season_ctrl.h"
#include "match/play/client_match_link.h"
#include "match/search/match_part.h"
#include "match/search/matching_ctrl.h"
#include "match/search/place_bets_icon_ctrl.h"
#include "net/rpc/grpc_client_thread.h"
#include "progress/unlock_part.h"
#include "tests/support/client.h"
#include "tests/support/lobby_fixture.h"
#include "tests/support/social_host.h"
#include "tests/support/told_server.h"
#include "ui/panels/panels.h"
#include "ui/touch/util_button.h"

namespace {

using namespace HotFixProject::Controller;

TEST_F(Lobby, EveryPanelFindsWhatItBinds) {
    // Joins these panels to those that the fixture has registered, since the loop goes by the
    // names that are known.
    registerUiPanels();
    TextManaage::InitSetLanguage();
    Settings::current().buildTagDigits = "0123456789";
    // A match's panels ask it what the player may use.
    GamePart::LINK = std::make_shared<ClientMatchLink>();
    for (const std::string& name : panels.classNames()) {
        const auto panel = panels.Open(name);
        // Somebody changes his mind while it still loads.
        panels.Close(name);
        // The same controller is asked for again after the close, and must still finish its
        // loading.
        panels.Open(name);
        EXPECT_TRUE(stepUntil([&] { return panel->State == HotFixProject::Manager::UIState::InitOver; })) << name;
    }
    GamePart::LINK = nullptr;
}

TEST_F(Lobby, FoundPlayersSitAsTheirOwnPlayerSeesThem) {
    const engine::Node& view = open<Match4Ctrl>();
    MatchPart& match = MatchPart::ins();
    match.gamePlayType = Common::GptCoin;
    match.coinCount = 100;
    // Adds one player and tells the panel at once, so the seats are worked out anew for each
    // arrival. The experience doubles as a label by which a seat can be recognised.
    const auto find = [&](std::int64_t uid, int exp) {
        Common::UserBasicInfo& card = *match.Players.Add()->mutable_user();
        card.set_uid(uid);
        card.mutable_level_info()->set_exp(exp);
        panels.OnMessage<Match4Ctrl>(Match4Ctrl::ShowPlayers);
    };
    find(1, 10);
    find(2, 20);
    find(Own, 30);
    // Not all are there: the search goes on and nothing is paid.
    EXPECT_TRUE(view.at("btn_cancel").active());
    EXPECT_EQ(UserPart::Coin(), 1200);
    find(4, 40);
    std::string seats;
    for (const auto& seat : view.at("Plyer").children()) seats += text(*seat, "go_segment/segmentS/tx_segment") + " ";
    // The players came as 10, 20, 30, 40, and the third is the own one. The seats start with him
    // and go round: 30, 40, then 10, 20.
    EXPECT_EQ(seats, "30 40 10 20 ");
    EXPECT_FALSE(view.at("btn_cancel").active());
    // The stake of 100 is taken when the fourth player completes the table: 1200 - 100 = 1100.
    EXPECT_EQ(UserPart::Coin(), 1100);
}

TEST_F(Lobby, NobodyBetsMoreThanHeHas) {
    const engine::Node& view = open<PlaceBetsIconCtrl>();
    // Notes the amount after each round, also when the button is locked and the press is left out.
    // A figure that repeats therefore means that the limit was reached.
    const auto bets = [&](const char* button, int times) {
        std::string shown;
        for (int i = 0; i < times; ++i) {
            const auto& control = view.at(button).need<engine::Button>();
            if (control.interactable()) press(view, button);
            shown += text(view, "Bg/number/Text") + " ";
        }
        return shown;
    };
    // With 1200 coins the stake climbs to 500 and 1000 and stops there. On the way down it stops
    // at 100, the lowest stake.
    EXPECT_EQ(bets("Bg/btn_add", 3), "500 1000 1000 ");
    EXPECT_EQ(bets("Bg/btn_subtract", 3), "500 100 100 ");

    panels.Close<PlaceBetsIconCtrl>();
    // One coin short of the lowest stake. The panel still shows 100, but neither raising nor
    // confirming is possible. The view from the first opening is used again, as reopening keeps
    // the panel's object.
    UserPart::Coin(99);
    open<PlaceBetsIconCtrl>();
    EXPECT_FALSE(view.at("Bg/btn_confirm").need<engine::Button>().interactable());
    EXPECT_EQ(bets("Bg/btn_add", 1), "100 ");
}

TEST_F(Lobby, ABoundAccountClosesTheOffer) {
    const SocialHost phone;
    SDK::Google.Init();
    registerLobbyPanels();
    ToldServer server;
    askServer(server.port());
    GrpcClientThread::rest = 1;

    const engine::Node& view = open<BindingFacebookCtrl>();
    std::string rewards;
    for (const auto& cell : view.at("rewordlist").children())
        rewards += text(*cell, "number") + "@" + std::to_string(std::lround(cell->localPosition().x)) + " ";
    // Three cells stand 175 apart around the middle, hence -175, 0 and 175. The positions are
    // rounded so that a fraction does not matter.
    EXPECT_EQ(rewards, "+1@-175 +50@0 +1000@175 ");
    InputManage::pressed(true, false);
    EXPECT_FALSE(panels.CheckOpen<BindingFacebookCtrl>());

    open<BindingFacebookCtrl>();
    // Told before the press. An empty reply is enough for the binding to count as done.
    server.put("BindAccount", Sso::BindAccountRsp());
    press(view, "google");
    EXPECT_TRUE(stepUntil([&] { return !panels.CheckOpen<BindingFacebookCtrl>(); }));
    EXPECT_EQ(LoginPart::ins().loginType, Sso::LmtGoogle);

    const engine::Node& offer = open<HomeCtrl>().at("ActivityMune/act_Facebook");
    // The offer is worked out when the event arrives and not when loginType changes, so both are
    // needed to see the new state.
    const auto offeredTo = [&](Sso::LoginMethodType type) {
        LoginPart::ins().loginType = type;
        PartMgr::Event(PartEvent::UPDATE_USERINFO);
        return offer.active();
    };
    // The type is already LmtGoogle from the binding above, yet the offer stays away until the
    // first event.
    EXPECT_FALSE(offer.active());
    EXPECT_TRUE(offeredTo(Sso::LmtGoogle)) << "there is still the other account";
    EXPECT_FALSE(offeredTo(Sso::LmtFacebook));
    EXPECT_TRUE(offeredTo(Sso::LmtGuest));
}

TEST_F(Lobby, HomeLeadsFromPageToPageAndIntoTheBets) {
    const engine::Node& home = open<HomeCtrl>();
    const auto captionOf = [&](const char* page) -> const engine::Node& {
        return home.at("ScrollView/Viewport/Content").at(page).at("Mune/text");
    };
    EXPECT_TRUE(stepUntil([&] { return captionOf("item1").active(); }));
    press(home, "slider/btn_light1");
    // Right after the press the pages are still sliding: the light has changed already, but
    // neither page shows its caption. The caption of the second page comes when the movement is
    // over.
    EXPECT_FALSE(captionOf("item1").active() || captionOf("item2").active());
    EXPECT_TRUE(home.at("slider/light1/light").active());
    EXPECT_TRUE(stepUntil([&] { return captionOf("item2").active(); }));

    press(home, "ScrollView/Viewport/Content/item2/Mune/btn_1v1");
    EXPECT_EQ(MatchPart::ins().gamePlayType, Common::GptCoin);
    EXPECT_TRUE(panels.CheckOpen<PlaceBetsIconCtrl>());
    EXPECT_TRUE(panels.GetCtrl<Match2Ctrl>(false)) << "loads while the player chooses";
    // The match panel's controller exists by now, but it must not count as open before the bet is
    // confirmed.
    EXPECT_FALSE(panels.CheckOpen<Match2Ctrl>());
}

TEST_F(Lobby, ClosedWaysSayWhatOpensThem) {
    TextManaage::InitSetLanguage();
    // The texts arrive some frames after they are asked for. The tip below is compared word for
    // word, so it must not be built from an empty table.
    EXPECT_TRUE(stepUntil([] { return !TextManaage::GetTextInfo(121).empty(); }));
    UnLockPart::ins().InitUnLockData();
    const engine::Node& home = open<HomeCtrl>();
    const engine::Node& card = home.at("ScrollView/Viewport/Content/item1/Mune/btn_multiplayer");
    // The first opening has stepped through many frames, which would hide a lock that comes late.
    // Reopening and stepping a single short frame shows what the player sees first.
    panels.Close<HomeCtrl>();
    panels.Open<HomeCtrl>();
    engine::World::instance().step(.001f);
    EXPECT_TRUE(card.at("lock").active()) << "in the first frame that is drawn";
    press(home, "ScrollView/Viewport/Content/item1/Mune/btn_multiplayer");
    EXPECT_EQ(text(home, "tip/txt"), "Get 15 stars to unlock this.");
    EXPECT_TRUE(home.at("tip").active());
    // The tip goes away by itself, without another press.
    EXPECT_TRUE(stepUntil([&] { return !home.at("tip").active(); }));

    // Fifteen stars are just enough, so the limit itself counts as reached. The ranking stays
    // locked, as it asks for something else or for more.
    UserPart::userinfo->mutable_extend_info()->mutable_game_status()->set_starts_earned(15);
    PartMgr::Event(PartEvent::UPDATE_USERINFO);
    EXPECT_FALSE(card.at("lock").active());
    EXPECT_FALSE(home.at("ActivityMune/act_zuanpan/lock").active());
    EXPECT_TRUE(home.at("ActivityMune/act_Ranking/lock").active());
}

TEST_F(Lobby, TheLadderGivesWhatWasReachedOnce) {
    ToldServer server;
    askServer(server.port());
    GrpcClientThread::rest = 1;
    Task::GetLevelRewardListRsp records;
    // An empty list means that the server knows of no collected reward, so the tiers reached so
    // far are all still to be had.
    server.put("GetLevelRewardList", records);
    constexpr int Exp = 100;  // between the second and the third tier
    UserPart::EXP(Exp);
    SeasonPart::ins().latestExp = Exp;
    SegmentPart::ins().InitSegmentInfo();
    SegmentPart::ins().LoadSegmentInfo();
    EXPECT_TRUE(stepUntil([] { return SegmentPart::ins().NotReceive(); }));

    TextManaage::InitSetLanguage();
    EXPECT_TRUE(stepUntil([] { return !TextManaage::GetTextInfo(17).empty(); }));
    const engine::Node& content = open<SegmentCtrl>().at("ScrollView/Content");
    // Four tiers share a group, and the group's number is the tier divided by four: tier 27 is
    // segmentContent/6/Content/27. Gives null for a tier that is not built yet.
    const auto find = [&](int tier) {
        return content.find("segmentContent/" + std::to_string(tier / 4) + "/Content/" + std::to_string(tier));
    };
    EXPECT_TRUE(stepUntil([&] { return find(27); })) << "the tiers come bit by bit";
    // Higher tiers lie further up, so the marker for 100 points must be above tier 2 and below
    // tier 3.
    const float marker = content.at("exp").worldPosition().y;
    EXPECT_LT(find(2)->worldPosition().y, marker);
    EXPECT_GT(find(3)->worldPosition().y, marker);

    const auto offered = [&](int tier) { return find(tier)->at("btn_receive").need<engine::Button>().interactable(); };
    EXPECT_TRUE(offered(1) && offered(2) && !offered(3));
    // The server has no reply for this request yet. The button locks at once against a second
    // press and is released when the request has failed.
    press(*find(1), "btn_receive");
    EXPECT_FALSE(offered(1));
    EXPECT_TRUE(stepUntil([&] { return offered(1); })) << "nobody has answered, and the server knows of nothing";

    // Leaves time between the two presses on the same button.
    settle();
    server.put("ReceiveLevelReward", Task::ReceiveLevelRewardRsp());
    press(*find(1), "btn_receive");
    // The failed request counts too, so the second press brings the number to 2.
    EXPECT_TRUE(stepUntil([&] { return server.asked("ReceiveLevelReward") == 2; }));
    settle();
    // Only tier 1 is done. Tier 2 still waits, which is why NotReceive stays true.
    EXPECT_TRUE(!offered(1) && offered(2) && SegmentPart::ins().NotReceive());
    EXPECT_EQ(text(*find(1), "btn_receive/txt"), "Collected");
    EXPECT_EQ(text(*find(2), "btn_receive/txt"), "Collect");
}

TEST_F(Lobby, ASeasonEndsWithItsBestPlayersAndAPrize) {
    ToldServer server;
    askServer(server.port());
    GrpcClientThread::rest = 1;
    Season::GetGameSeasonRcdRsp record;
    record.mutable_season_record()->set_season_id(1);
    record.mutable_season_record()->set_last_highest_exp(1480);
    for (const char* name : {"Mia", "Leo"}) record.add_rank_list()->mutable_user_info()->set_nick_name(name);
    server.put("GetGameSeasonRcd", record);
    SeasonPart& season = SeasonPart::ins();
    // The same season and experience as in the record above, so the part and the server's reply
    // agree.
    season.seasonId = 1;
    season.lastExp = 1480;

    const engine::Node& view = open<SettleSeasonCtrl>();
    // Waits for the second of the two ranked players, after which both are filled in. There is no
    // third, so item2 must stay hidden.
    EXPECT_TRUE(stepUntil([&] { return view.at("Top3/item1").active(); }));
    EXPECT_EQ(text(view, "Top3/item0/name"), "Mia");
    EXPECT_FALSE(view.at("Top3/item2").active());
    EXPECT_EQ(view.at("rewordlist/ScrollView/Viewport/Content").children().size(), 4);

    const engine::Button& collect = view.at("btn_receive").need<engine::Button>();
    // No reply is told for the first attempt. The prize must neither be lost nor marked as
    // received, and the button has to come back.
    press(view, "btn_receive");
    EXPECT_FALSE(collect.interactable());
    EXPECT_TRUE(stepUntil([&] { return collect.interactable(); })) << "nobody has answered: the prize still waits";
    settle();
    server.put("ReceiveGameSeasonReward", Season::ReceiveGameSeasonRewardRsp());
    press(view, "btn_receive");
    // The answered request closes the panel by itself and notes in the shared part that the season
    // is settled.
    EXPECT_TRUE(stepUntil([&] { return !panels.CheckOpen<SettleSeasonCtrl>(); }));
    EXPECT_TRUE(season.isReceived);
}

TEST_F(Lobby, FrameOpensTheHomeScreenAndEndsWithItsScene) {
    const engine::Node& frame = open<MainCtrl>();
    EXPECT_TRUE(stepUntil([&] { return panels.CheckOpen<HomeCtrl>(); }));
    // Tabs whose screens the client does not have are left out.
    EXPECT_TRUE(frame.at("DownMenu/Content/tg_home").active());
    EXPECT_FALSE(frame.at("DownMenu/Content/tg_voice").active());
    UserPart::Coin(300);
    // The test sends no event here: setting the coins is enough to bring the frame up to date.
    EXPECT_EQ(text(frame, "UPMenu/Coin/number/Text"), "300");

    settle();
    // Destroys the scene under an open frame and then changes the coins. A listener left behind by
    // the frame would now write to a destroyed node, so the test passes by coming through to the
    // end.
    canvas->destroy();
    UserPart::Coin(400);
    settle();
}

}  // namespace
