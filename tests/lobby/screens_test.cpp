/*
 * Checks the lobby's screens that depend on a server's answers: the prize wheel, the leaderboards,
 * the players' cards, renaming and the rating. A told server gives fixed replies, and a recording
 * server builds its reply from the request where a test has to know which request a screen shows.
 * Messages to the player are collected as text in heard, so a failure can be compared like any
 * other value. Several tests act while a request is still out, by leaving, switching or asking
 * again, because that is where a late answer could spoil the screen.
 */
#include "account/account_link.h"
#include "core/content/text_manage.h"
#include "core/hub/input_manage.h"
#include "economy/panels.h"
#include "economy/rewards/goods_ctrl.h"
#include "engine/elements/input_field.h"
#include "lobby/daily/daily_spin_ctrl.h"
#include "lobby/frame/evaluate_ctrl.h"
#include "lobby/ladder/ranking_list_ctrl.h"
#include "lobby/profile/user_center_ctrl.h"
#include "lobby/profile/user_info_ctrl.h"
#include "net/rpc/grpc_client_thread.h"
#include "progress/daily_spin_part.h"
#include "protocol/account/userinfo.pb.h"
#include "protocol/economy/activity.pb.h"
#include "tests/support/client.h"
#include "tests/support/lobby_fixture.h"
#include "tests/support/recording_server.h"
#include "tests/support/social_host.h"
#include "tests/support/told_server.h"

namespace {

using namespace HotFixProject::Controller;
using engine::Button;

/// The lobby with a server that says what a test tells it.
class Screens : public Lobby {
  protected:
    // Points the client at the test's own server and catches each message by its number, so
    // message 48 is heard as "toast48 ".
    Screens() {
        GrpcClientThread::rest = 1;
        askServer(server.port());
        AccountLink::instance().toast = [this](int text) { heard += "toast" + std::to_string(text) + " "; };
    }
    // The message handler holds a pointer to this fixture, so the shared link is reset before the
    // fixture is gone.
    ~Screens() override { AccountLink::instance() = {}; }

    ToldServer server;
    std::string heard;
};

// --- the wheel -------------------------------------------------------------------------------------------------------

TEST_F(Screens, TheWheelTurnsByWholeDegrees) {
    const struct {
        int slot, slots, degrees;
    } cases[] = {{3, 8, 157}, {0, 7, 25}, {2, 7, 127}, {9, 10, 342}, {0, 0, 0}};
    // The slot's width is cut to whole degrees and the wheel aims at the middle of the slot. For
    // slot 2 of 7 the width is 360 / 7 = 51, and 2 * 51 + 25 = 127, where exact division would
    // give 128. No slots at all must give 0 and not a division by zero.
    for (const auto& each : cases) EXPECT_EQ(SpinWheel::angleOf(each.slot, each.slots), each.degrees);
}

TEST_F(Screens, APrizeCountsAlsoForWhoLeavesTheWheel) {
    DailySpinPart::ins().InitDailyData();
    DailySpinPart::ins().DailySpinNumber(1);
    Activity::CreateTurntableEventRsp reply;
    // The balance after the win: 1200 + 300 coins. It must not show before the wheel has stopped.
    reply.set_current_gold(1500);
    Activity::TurntableReward& won = *reply.add_turntable_reward_list();
    won.set_turntable_id(2);
    won.add_reward_list()->set_id(1);
    won.mutable_reward_list(0)->set_count(300);
    server.put("CreateTurntableEvent", reply);

    const engine::Node& view = open<DailySpinCtrl>();
    press(view, "DailySpinMenu/btn_spin");
    // The spin is used up as soon as the answer is there, while the wheel is still turning.
    EXPECT_TRUE(stepUntil([] { return DailySpinPart::ins().DailySpinNumber() == 0; }));
    EXPECT_EQ(UserPart::Coin(), 1200) << "not before the wheel stands still";
    // Destroying the scene ends the turn early. The prize has to be credited then, or it would be
    // missing until the balance is read again.
    canvas->destroy();
    EXPECT_EQ(UserPart::Coin(), 1500);
}

TEST_F(Screens, TheWheelHoldsThePlayerOnlyWhileItTurns) {
    registerEconomyPanels();
    DailySpinPart::ins().InitDailyData();
    Activity::CreateTurntableEventRsp reply;
    reply.set_free_times(1);
    reply.add_turntable_reward_list()->add_reward_list()->set_id(1);
    reply.mutable_turntable_reward_list(0)->mutable_reward_list(0)->set_count(300);
    server.put("CreateTurntableEvent", reply);
    // Tries to leave the wheel and tells whether that worked.
    const auto escape = [&] {
        InputManage::pressed(true, false);
        return !panels.CheckOpen<DailySpinCtrl>();
    };
    const engine::Node& view = open<DailySpinCtrl>();
    const auto &spin = view.at("DailySpinMenu/btn_spin").need<Button>(),
               &back = view.at("UpMenu/btn_Return").need<Button>();
    // Taken before the spin, as the prize is measured against it.
    const int coins = UserPart::Coin();
    DailySpinPart::ins().DailySpinNumber(1);
    // Clicks without stepping a frame, unlike press, so that the checks below see the time before
    // the server has answered.
    Util_Button::onClick(view.at("DailySpinMenu/btn_spin").need<Button>());
    EXPECT_FALSE(spin.interactable());
    EXPECT_TRUE(back.interactable()) << "nobody knows when the server answers";
    // The player leaves while the request is out. The answer must still bring him his 300 coins.
    EXPECT_TRUE(escape());
    EXPECT_TRUE(stepUntil([&] { return UserPart::Coin() == coins + 300 && !panels.CheckOpen<GoodsCtrl>(); }));
    // The answer came after he had left, so the wheel must not have started.
    EXPECT_EQ(view.at("DailySpinMenu/Turntable").turn(), 0) << "he sees his prize, and no wheel is heard";

    open<DailySpinCtrl>();
    press(view, "DailySpinMenu/btn_spin");
    // The way back is locked only from the moment the wheel turns, and opens again together with
    // the spin button when it stands still.
    ASSERT_TRUE(stepUntil([&] { return !back.interactable(); }));
    EXPECT_FALSE(escape());
    EXPECT_TRUE(stepUntil([&] { return back.interactable() && spin.interactable(); }));
}

TEST_F(Screens, ASpinWithoutAPrizeLeavesTheWheelAsItWas) {
    DailySpinPart::ins().DailySpinNumber(0);
    const engine::Node& view = open<DailySpinCtrl>();
    const auto& button = view.at("DailySpinMenu/btn_spin").need<Button>();
    // A reply without rewards. The player gets a message and the button back, and can try again.
    server.put("CreateTurntableEvent", Activity::CreateTurntableEventRsp());
    press(view, "DailySpinMenu/btn_spin");
    EXPECT_FALSE(button.interactable());
    EXPECT_TRUE(stepUntil([&] { return button.interactable(); }));
    EXPECT_EQ(heard, "toast48 ");

    const auto& price = view.at("DailySpinMenu/btn_spin/pay/amout").need<engine::Text>();
    const engine::Color payable = price.color();
    // Lowered below the price of a spin directly in the balance, so the event is needed to make
    // the panel look again.
    UserPart::userinfo->mutable_extend_info()->mutable_balance_status()->set_user_coin(399);
    PartMgr::Event(PartEvent::UPDATE_USERINFO);
    EXPECT_NE(price.color(), payable);
    // A press that follows too soon could be dropped for that reason alone, and the count below
    // would then prove nothing about the price.
    settle();
    press(view, "DailySpinMenu/btn_spin");
    settle();
    EXPECT_EQ(server.asked("CreateTurntableEvent"), 1) << "who can't pay does not ask";
}

// --- the leaderboards ------------------------------------------------------------------------------------------------

TEST_F(Screens, TheOwnRowShowsAPlaceToThoseWhoHaveOne) {
    Rank::RankListRsp board;
    // Five rows with falling scores from 99 to 95. The last row is the player's own, and its score
    // matches the experience used below.
    for (int place = 1; place <= 5; ++place) {
        Rank::RankListContent& row = *board.add_rank_list();
        row.mutable_user_info()->set_uid(place == 5 ? Own : 100 + place);
        row.set_score(100 - place);
    }
    Rank::GetCurrentRankRsp place;
    place.set_index(12);
    server.put("GetCurrentRank", place);
    // Cuts the board down to the given number of rows and opens it anew. Rows are not added again,
    // so calls must not ask for more rows than the call before.
    const auto ownPlace = [&](int exp, int rows) {
        UserPart::EXP(exp);
        while (board.rank_list_size() > rows) board.mutable_rank_list()->RemoveLast();
        server.put("GetRankList", board);
        panels.Close<RankingListCtrl>();
        engine::Node& view = open<RankingListCtrl>();
        auto& label = view.at("SelfMenu/bg/count").need<engine::Text>();
        // Emptied first, or the wait would end at once with the text of the previous opening.
        label.setText("");
        EXPECT_TRUE(stepUntil([&] { return !label.text().empty(); }));
        return label.text();
    };
    // With five rows the player finds himself in fifth place. With four he is not on the board,
    // and the place 12 comes from GetCurrentRank. Without any experience he has no place, whatever
    // the server says.
    EXPECT_EQ(ownPlace(95, 5), "5");
    EXPECT_EQ(ownPlace(95, 4), "12") << "as the server counts";
    EXPECT_EQ(ownPlace(0, 4), ">500");
}

TEST_F(Screens, TheBoardOfTheLastTabStays) {
    const RecordingServer slow([](const RecordingServer::Call& call) -> RecordingServer::Answer {
        Rank::RankListReq request;
        request.ParseFromString(call.request);
        Rank::RankListRsp board;
        // The score gives away which board was asked for: type 4 answers with 4000.
        board.add_rank_list()->set_score(1000 * request.ranking_type());
        return {board.SerializeAsString(), grpc::Status::OK};
    });
    engine::Node& view = open<RankingListCtrl>();
    // Lets the requests of the opening finish with the first server, so that only the two tabs ask
    // the second one.
    settle();
    askServer(slow.port());
    // Both tabs are pressed without a frame in between, so the first request is still out when the
    // second tab is chosen.
    for (const char* tab : {"coin", "wealth"}) view.at("ToggleGroup").at(tab).need<engine::Toggle>().press();
    const engine::Node& winner = view.at("Top3/Viewport/top1");
    EXPECT_TRUE(stepUntil([&] { return winner.active(); }));
    EXPECT_EQ(text(winner, "rankinginfo/number"), "4000") << "the board that was left does not show";
}

TEST_F(Screens, ABoardThatCouldNotBeReadComesWithTheLine) {
    const engine::Node& view = open<RankingListCtrl>();
    // No board has been told to the server yet, so the first reading fails and leaves its message.
    ASSERT_TRUE(stepUntil([&] { return heard == "toast48 "; }));
    Rank::RankListRsp board;
    board.add_rank_list()->set_score(7);
    server.put("GetRankList", board);
    PartMgr::Event(PartEvent::NET_RECONNECT);
    EXPECT_TRUE(stepUntil([&] { return view.at("Top3/Viewport/top1").active(); }));
    // A board that is already there must not be cleared for a new reading. This is checked without
    // a step, so even a short gap would show.
    PartMgr::Event(PartEvent::NET_RECONNECT);
    EXPECT_TRUE(view.at("Top3/Viewport/top1").active()) << "one that is read stays as it is";
}

// --- players ---------------------------------------------------------------------------------------------------------

TEST_F(Screens, TheCardShowsWhoWasAskedForLast) {
    // Answers with the uid it was asked for, which makes it visible on the card whose reply was
    // used.
    const RecordingServer players([](const RecordingServer::Call& call) -> RecordingServer::Answer {
        Userinfo::GetAccountInfoRequest request;
        request.ParseFromString(call.request);
        Userinfo::GetAccountInfoResponse reply;
        reply.mutable_resp_head();
        reply.mutable_user_info()->mutable_basic_info()->set_uid(request.uid());
        reply.mutable_user_info()->mutable_extend_info()->mutable_game_status()->set_game_win_rate(.4567f);
        return {reply.SerializeAsString(), grpc::Status::OK};
    });
    askServer(players.port());
    UserInfoCtrl::showPlayer(101);
    // Asked before the first answer can have arrived. The card must end up with 102, in whatever
    // order the replies come.
    UserInfoCtrl::showPlayer(102);
    const auto card = panels.GetCtrl<UserInfoCtrl>(false);
    EXPECT_TRUE(stepUntil([&] { return card->gameObject && card->gameObject->active(); }));
    EXPECT_EQ(text(*card->gameObject, "userinfo/txt_uid"), "uid:102");
    std::string numbers;
    for (const engine::Text* label : card->gameObject->at("CareerMenu").collect<engine::Text>())
        if (label->node().name() == "txt_number") numbers += label->text() + " ";
    // Only the win rate was set: .4567 becomes 45.67 percent, rounded to 45.7%. The other numbers
    // keep their default of 0.
    EXPECT_EQ(numbers, "0 0 0 45.7% 0 0 ");

    // For his own uid the card must not be open, though it was showing another player a moment
    // ago.
    UserInfoCtrl::showPlayer(Own);
    EXPECT_FALSE(panels.CheckOpen<UserInfoCtrl>());
}

TEST_F(Screens, ANameIsPaidForOnce) {
    // Enough for one change at 50, but not for a second one.
    UserPart::Diamond(60);
    UserPart::RenamerCost = 50;
    engine::Node& view = open<UserCenterCtrl>();
    press(view, "userinfo/btn_ren");
    engine::Node& dialog = view.at("RenamerMenu");
    auto& field = dialog.at("InputField").need<engine::InputField>();
    const auto& confirm = dialog.at("confirm").need<Button>();
    EXPECT_FALSE(confirm.interactable());
    // Ordinary spaces, ideographic spaces, a zero-width space and a no-break space: each looks
    // empty and must not pass as a name.
    for (const char* blank : {"  ", "\u3000\u3000", "\u200b", "\u00a0"}) {
        field.setText(blank);
        EXPECT_FALSE(confirm.interactable()) << '"' << blank << '"';
    }
    field.setText("abcdefghijklmnop");
    // The limit is twelve narrow characters, and a wide one counts as two. So 16 letters are cut
    // to 12, and seven Chinese characters to six.
    EXPECT_EQ(field.text(), "abcdefghijkl");
    field.setText("一二三四五六七");
    EXPECT_EQ(field.text(), "一二三四五六");
    EXPECT_TRUE(confirm.interactable());

    Userinfo::UpdateDisplayNameRsp reply;
    reply.mutable_user_info()->mutable_basic_info()->set_nick_name("一二三四五六");
    // The reply also sets the price of the next change, which the dialog has to use from now on.
    reply.set_cost_next(100);
    server.put("UpdateDisplayName", reply);
    press(view, "RenamerMenu/confirm");
    EXPECT_FALSE(confirm.interactable()) << "until it is answered";
    EXPECT_TRUE(stepUntil([&] { return !dialog.active(); }));
    // 60 - 50 = 10, taken once. The next price of 100 is out of reach, so even a valid name leaves
    // the button locked.
    EXPECT_EQ(UserPart::Diamond(), 10);
    EXPECT_EQ(text(view, "userinfo/txt_name"), "一二三四五六");
    press(view, "userinfo/btn_ren");
    field.setText("Mia");
    EXPECT_FALSE(confirm.interactable()) << "too dear now";
}

// --- the rating ------------------------------------------------------------------------------------------------------

TEST_F(Screens, ARatingIsAskedForUntilItIsClosed) {
    // Runs once for a middling rating and once for the best, each with a fresh host and no stored
    // preferences, so that the first run leaves no mark for the second.
    for (const auto& [star, page] : {std::pair{"star3", false}, {"star5", true}}) {
        const SocialHost phone;
        engine::Preferences::removeAll();
        PopManager::ins().ShowPopNow(EvaluateCtrl::ClassName, 5);
        const engine::Node& view = open<EvaluateCtrl>();
        EXPECT_FALSE(view.at("bg/btn_submit").need<Button>().interactable());
        press(view, std::string("bg/Stars/") + star);
        press(view, "bg/btn_submit");
        // Three stars lead to a page of thanks that has to be closed. Five stars skip it, and the
        // panel is gone right after submitting.
        const bool thanked = view.at("bg/btn_close").active();
        EXPECT_NE(thanked, page) << "the best rating leads to the store at once";
        if (thanked) {
            // Submitting alone does not count as done. The mark is stored when the page of thanks
            // is closed, so a player who breaks off before that can be asked again.
            EXPECT_FALSE(engine::Preferences::has("evaluatepanel"));
            press(view, "bg/btn_close");
        }
        EXPECT_EQ(engine::Preferences::integer("evaluatepanel"), 1);
        EXPECT_FALSE(panels.CheckOpen<EvaluateCtrl>());
        // Its buttons need a moment between two presses.
        settle();
    }
}

}  // namespace
