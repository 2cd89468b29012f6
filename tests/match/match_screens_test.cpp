/*
 * Checks the screens over the board of a match by what a player sees and touches: the question
 * before leaving, hints and lessons, the banner of a round, and the result. Each test opens a
 * scene for two or four seats, drives a controller and moves time on with pass(). Touches go
 * through the real PointerRouter at the place where a node lies, so a node that covers another one
 * counts. Round, turn and uid are handed over in static members that the screens read.
 */
#include "account/user_part.h"
#include "core/hub/input_manage.h"
#include "engine/elements/controls.h"
#include "engine/elements/pointer.h"
#include "engine/host/window.h"
#include "match/guide/guide_ctrl.h"
#include "match/play/confirm_panel.h"
#include "match/play/game_round_ctrl.h"
#include "match/result/result_motion.h"
#include "match/result/result_screen.h"
#include "match/search/match_part.h"
#include "tests/support/screen_fixture.h"
#include "ui/panels/dialog.h"

namespace {

/// Both match scenes with what lies over the board.
class MatchScreens : public ScreenTest {
  protected:
    // The test of the result sets the uid, and it would otherwise stay for the tests that follow.
    ~MatchScreens() override { UserPart::Uid = 0; }

    // World positions count from the middle of the canvas, touches from its corner. On a canvas of
    // 750 by 1334, a node at (0, 0) is touched at (375, 667).
    engine::Vec2 onScreen(const std::string& path) const {
        return canvas->at(path).worldPosition() + engine::World::instance().canvasSize() * .5f;
    }
    // The answer is whatever takes the touch at that place, which is another node when something
    // lies over the one that is named.
    const engine::Node* touched(const std::string& path) const {
        return engine::PointerRouter::instance().nodeAt(onScreen(path));
    }
};

TEST_F(MatchScreens, OnlyWhoHasNoPartnerMayLeave) {
    open(2);
    int left = 0;
    ConfirmPanel panel(canvas->at("ConfirmPanel"));
    panel.SetButton([&] { ++left; });
    struct Case {
        const char* state;
        bool shown, allowed;
    };
    // The state is compared as text, so \"unkonw\" has to keep this spelling. The panel still
    // stands open from the case before it, so Open() must also be able to hide it.
    for (const Case& c : {Case{"true", true, true}, {"2v2", true, false}, {"unkonw", false, false}}) {
        MatchPart::ins().LeaveGame = c.state;
        panel.Open();
        EXPECT_EQ(shown("ConfirmPanel"), c.shown) << c.state;
        EXPECT_EQ(canvas->at("ConfirmPanel/btn_yes").need<engine::Button>().interactable(), c.allowed) << c.state;
        if (!c.shown) continue;
        engine::PointerRouter::instance().press(onScreen("ConfirmPanel/btn_yes"));
        engine::PointerRouter::instance().release(onScreen("ConfirmPanel/btn_yes"));
        pass(.6f);
        // The count is never set back: the first case makes it 1, and the press on the disabled
        // button of the second must leave it there.
        EXPECT_EQ(left, 1) << c.state;
        EXPECT_EQ(shown("ConfirmPanel"), !c.allowed) << c.state;
    }
}

TEST_F(MatchScreens, WhatOpensOverTheBoardClosesOnEscape) {
    for (const int seats : {2, 4}) {
        open(seats);
        for (const char* path :
             {"ConfirmPanel", "SettingsPanel", "game_gift/SendGift", "ExpressionPenel/SetExpression/view"}) {
            engine::Node& dialog = canvas->at(path);
            dialog.setActive(true);
            EXPECT_TRUE(Dialog::covers(canvas->at("game"))) << path;
            // Stands for the escape key. The dialog must go, and so must its claim on the board,
            // or touches would stay blocked under nothing.
            InputManage::pressed(true, false);
            EXPECT_FALSE(dialog.active()) << path;
            EXPECT_FALSE(Dialog::covers(canvas->at("game"))) << path;
        }
        // It goes with its scene.
        canvas->at("ConfirmPanel").setActive(true);
    }
    // The last dialog was open when its scene went, so this press must not reach for a node that
    // no longer exists.
    engine::World::reset();
    InputManage::pressed(true, false);
}

TEST_F(MatchScreens, AHintLeavesTheBoardToThePlayer) {
    open(2);
    HotFixProject::Controller::GuideCtrl guide;
    guide.OnLoadDown(canvas->at("game_guide"));
    const std::string button = "gameUI/bottom/Tools/tools_01/2", board = "game/view/toucher";
    int pressed = 0;
    for (const bool mask : {false, true}) {
        guide.Open();
        guide.CheckClick(
            canvas->at(button),
            [&] {
                ++pressed;
                guide.Close();
            },
            mask);
        pass(.1f);
        // Without a mask the board still takes its own touches; with one, something else lies over
        // it.
        EXPECT_EQ(touched(board) == &canvas->at(board), !mask);
        EXPECT_TRUE(shown("game_guide/hand"));
        // It closes itself inside its own touch.
        engine::PointerRouter::instance().press(onScreen(button));
        engine::PointerRouter::instance().release(onScreen(button));
        EXPECT_FALSE(shown("game_guide/hand"));
    }
    EXPECT_EQ(pressed, 2);
    // The demonstration of a drag must not catch touches, because the player is to repeat it on
    // the board below.
    guide.SetToucher(false);
    guide.PlayDrag({-312, -510}, {-208, -510}, 2);
    pass(1);
    EXPECT_EQ(touched(board), &canvas->at(board));
    // The drag goes from -312 to -208 in two seconds, so after one second the hand is near -260.
    // The tolerance allows for the steps of the frames.
    EXPECT_NEAR(canvas->at("game_guide/hand").localPosition().x, -260, 5) << "halfway";
}

TEST_F(MatchScreens, AHintForAPropTakesOnlyItsCard) {
    for (const int seats : {2, 4}) {
        open(seats);
        HotFixProject::Controller::GuideCtrl guide;
        guide.OnLoadDown(canvas->at("game_guide"));
        guide.Open();
        engine::Node& card = canvas->at("gameUI/top/Player1/skill/btn_use");
        // The button is switched on first, so that there is a card for the hint to lie on.
        card.setActive(true);
        guide.CheckClick(
            card, [] {}, false);
        const engine::Node* hint = canvas->at("game_guide/toucher").find("touch");
        // The hint takes the touch on the card's icon as well as on its button, but not on the
        // neighbours checked below, in both layouts.
        EXPECT_EQ(touched("gameUI/top/Player1/skill/icon"), hint) << seats;
        for (const char* other : {"gameUI/topUI/score/vs", "gameUI/topUI/score/own", "gameUI/top/Player1/turn/01"})
            EXPECT_NE(touched(other), hint) << seats << other;
    }
}

TEST_F(MatchScreens, ALessonIsRightFromItsFirstFrame) {
    open(2);
    HotFixProject::Controller::GuideCtrl guide;
    guide.OnLoadDown(canvas->at("game_guide"));
    // The second round starts with the hand and the full text of the first still there. Both must
    // be right at once, before any time passes: the hand at its new start and the text empty.
    for (const engine::Vec2 from : {engine::Vec2{-312, -510}, {104, -200}}) {
        guide.PlayDrag(from, from + engine::Vec2{104, 0}, 2);
        guide.ShowTips("Swap two tiles!", true, 120);
        EXPECT_EQ(canvas->at("game_guide/hand").localPosition(), from);
        EXPECT_EQ(text("game_guide/tips/guide_left/Text"), "");
        pass(1.1f);
        EXPECT_EQ(text("game_guide/tips/guide_left/Text"), "Swap two tiles!");
    }
    // What is hidden stays so, even if it opens just then.
    bool busy = true;
    // The condition is asked again as time goes on, so the hand opened while busy appears one
    // short step after busy ends.
    guide.HideWhile([&] { return busy; });
    guide.PlayDrag({}, {104, 0}, 2);
    EXPECT_FALSE(shown("game_guide/hand"));
    busy = false;
    pass(.02f);
    EXPECT_TRUE(shown("game_guide/hand"));
}

TEST_F(MatchScreens, ABannerTellsTheRoundForASecond) {
    struct Case {
        int round;
        std::int64_t onTurn;
        const char* text;
        float height;
    };
    open(2);
    HotFixProject::Controller::GameRoundCtrl banner;
    banner.OnLoadDown(canvas->at("game_round"));
    EXPECT_FALSE(shown("game_round"));
    // Round 4 is named as the final one. On the player's own turn a second line stands below the
    // round, so the round moves up to 75; on the rival's turn it stands alone at 0.
    for (const Case& c :
         {Case{3, QuietLink::own, "ROUND3", 75}, {4, QuietLink::own, "FINAL ROUND", 75}, {1, 2, "ROUND1", 0}}) {
        const bool own = c.onTurn == QuietLink::own;
        GamePart::Round = c.round;
        GamePart::Round_Uid = c.onTurn;
        banner.PlayRound();
        EXPECT_EQ(text("game_round/round/tx_round"), c.text);
        EXPECT_EQ(canvas->at("game_round/round").localPosition(), (engine::Vec2{0, c.height}));
        EXPECT_EQ(shown("game_round/turn/tx_yTurn"), own);
        EXPECT_FALSE(shown("game_round/turn/tx_oTurn"));
        pass(.5f);
        banner.PlayTurn();
        EXPECT_FALSE(shown("game_round/round"));
        EXPECT_EQ(shown("game_round/turn/tx_yTurn"), own);
        EXPECT_EQ(shown("game_round/turn/tx_oTurn"), !own);
        // The second counts from PlayTurn(), not from PlayRound() half a second earlier: the
        // banner is still there after 0.9 and gone after 1.1.
        pass(.9f);
        EXPECT_TRUE(shown("game_round")) << "a second from now on";
        pass(.2f);
        EXPECT_FALSE(shown("game_round"));
    }
}

TEST_F(MatchScreens, PointsCountUpWhenTheyAreSeen) {
    // The dummy driver lets the window open on a machine without a display. The last argument
    // keeps a driver that is already set.
    setenv("SDL_VIDEODRIVER", "dummy", 0);
    engine::Window window({.title = "", .width = 750, .height = 1334});
    window.handleEvents();
    open(4);
    const std::string points = "game_end/players/1/score/tx_score";
    bool known = false;
    // While this condition is false the last picture stays up, so points that counted now would do
    // so unseen.
    engine::keepPicture([&] { return known; });
    countUp(canvas->at(points), 78);
    pass(.4f);
    EXPECT_EQ(text(points), "0") << "the match's last picture still stands";
    known = true;
    window.draw();
    pass(.1f);
    // Counting starts with the picture that is drawn and takes about a second: a tenth of 78 is
    // 7.8, so anything from 10 on would mean that the wait had been counted in.
    EXPECT_LT(std::stoi(text(points)), 10);
    pass(1);
    EXPECT_EQ(text(points), "78");
}

TEST_F(MatchScreens, TheResultSeatsPartnersTogether) {
    struct Case {
        int own;
        std::vector<int> rows;
    };
    // Players are numbered from 0, and partners are two apart. The player takes the first row and
    // the partner the third: for 1 the rows are 1, 0, 3, 2. The 9 plays in no team, and the rows
    // are then those of player 2.
    const Case cases[] = {
        {0, {0, 1, 2, 3}}, {1, {1, 0, 3, 2}}, {2, {2, 1, 0, 3}}, {3, {3, 2, 1, 0}}, {9, {2, 1, 0, 3}}};
    // Each number has its own digit place, so a sum shows whose points went in: 301 for players 0
    // and 2, 4020 for 1 and 3.
    const int points[] = {1, 20, 300, 4000};
    open(4);
    for (const Case& c : cases) {
        UserPart::Uid = c.own + 1;
        VexMatch3::GameOverRsp result;
        for (int i = 0; i < 4; ++i) {
            VexMatch3::PlayerInfo& player = *result.add_rank_reward()->mutable_player_info();
            player.mutable_usr_basic_info()->set_uid(i + 1);
            player.mutable_usr_basic_info()->set_nick_name("p" + std::to_string(i));
            player.set_score(points[i]);
            // The odd players win, which makes 1 and 3 the winning team.
            player.set_won_status(i % 2 ? VexMatch3::WsWon : VexMatch3::WsLose);
        }
        showResult(result, [](bool) {});
        EXPECT_EQ(text("game_end/players/1/score/tx_score"), "0") << "points count up";
        pass(1.1f);
        for (int row = 0; row < 4; ++row) {
            const int player = c.rows[static_cast<std::size_t>(row)], team = player % 2;
            const std::string place = "game_end/players/" + std::to_string(row + 1);
            // The player's own row is left out here; its name isn't taken from this check's list.
            if (player != c.own) {
                EXPECT_EQ(text(place + "/tx_Name"), "p" + std::to_string(player)) << c.own;
            }
            EXPECT_EQ(text(place + "/score/tx_score"), std::to_string(points[team] + points[team + 2])) << c.own;
        }
        // For the 9, who took no part, neither the win nor the loss is shown.
        EXPECT_EQ(shown("game_end/win"), c.own % 2 == 1 && c.own < 4) << c.own;
        EXPECT_EQ(shown("game_end/lose"), c.own % 2 == 0) << c.own;
    }
}

}  // namespace
