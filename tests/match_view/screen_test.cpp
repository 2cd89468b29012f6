/*
 * Drives a whole match screen and reads back what is shown, written or under the finger. A test
 * sets the state in GamePart or game_timer, tells the screen to play it, lets game time pass and
 * then looks up nodes by their paths on the canvas. The state mostly has to be set before the call
 * that shows it. Tests on Seats run with two and with four players, the others with two. They also
 * cover which touches a skill blocks, the end of a match, and leaving while many animations run at
 * once.
 */
#include <gtest/gtest.h>

#include <set>

#include "board/session/gskill_hammer.h"
#include "engine/elements/image.h"
#include "engine/elements/pointer.h"
#include "tests/support/screen_fixture.h"

namespace {

using namespace Game;

class Seats : public ScreenTest, public testing::WithParamInterface<int> {};
INSTANTIATE_TEST_SUITE_P(Both, Seats, testing::Values(2, 4));

TEST_P(Seats, TheLightOfTheStartRestsOnWhoBegins) {
    open(GetParam());
    for (int beginner = 1; beginner <= GetParam(); ++beginner) {
        // Uids match the seats here, so the number of the beginner is also that of the light to
        // expect.
        GamePart::Round_Uid = beginner;
        screen->PlayGameStart(3.5f);
        std::set<int> lit;
        // Gives the seats that are lit now and also adds them to lit, which gathers all that were
        // seen during the run.
        const auto look = [&] {
            std::vector<int> lights;
            for (int seat = 1; seat <= GetParam(); ++seat)
                if (shown("gameUI/top/Light/" + std::to_string(seat))) lights.push_back(seat);
            lit.insert(lights.begin(), lights.end());
            return lights;
        };
        pass(1.1f);
        // 48 looks in steps of .04 cover 1.92, from 1.1 to 3.02 of the 3.5 given to PlayGameStart.
        // Exactly one light must be on at each look.
        for (int i = 0; i < 48; ++i) {
            ASSERT_EQ(look().size(), 1);
            pass(.04f);
        }
        EXPECT_EQ(lit.size(), GetParam()) << "it has run around";
        // This brings the time to 3.52, just beyond the 3.5, when the light has to be on the
        // beginner.
        pass(.5f);
        EXPECT_EQ(look(), std::vector{beginner});
    }
}

/// Partners share what is shown; the record of each is his own.
TEST_P(Seats, PointsAreCountedUpWithThePartners) {
    open(GetParam());
    // With four players, player 2 is the partner of player 1 and his 7 points are added; with two
    // he is the opponent and they are not.
    const int partners = GetParam() == 4 ? 7 : 0;
    GamePart::GetPlayerInfo(2)->set_score(7);
    VexMatch3::PlayerInfo& own = *GamePart::GetPlayerInfo(1);
    // The record already holds the new total when AddScore is told the gain: 15 and 10 mean
    // counting from 5 to 15, or from 12 to 22 with the partner's 7.
    own.set_score(15);
    screen->AddScore(own, 10);
    pass(.16f);
    const int halfway = std::stoi(text("gameUI/topUI/score/tx_Score1"));
    // Strictly between both ends, so the number is still running at .16. At .36 it must stand at
    // the total.
    EXPECT_GT(halfway, 5 + partners);
    EXPECT_LT(halfway, 15 + partners);
    pass(.2f);
    EXPECT_EQ(text("gameUI/topUI/score/tx_Score1"), std::to_string(15 + partners));
}

TEST_P(Seats, ASkillThatThePlayerDoesNotKnowYetIsSeenWithNobody) {
    constexpr int Refresh = 20001, Hammer = 20002;
    for (const std::set<int>& locks : {std::set<int>{}, {Refresh}, {Hammer}, {Refresh, Hammer}}) {
        // The locks are given before the match opens, and all four combinations are tried. They
        // must hide the skill at each seat, not just at that of the player.
        link->locks = locks;
        open(GetParam());
        for (int seat = 1; seat <= GetParam(); ++seat) {
            const std::string skills = "gameUI/bottom/Tools/tools_0" + std::to_string(seat);
            EXPECT_EQ(shown(skills + "/1"), !locks.contains(Hammer));
            EXPECT_EQ(shown(skills + "/2"), !locks.contains(Refresh));
            // Two locks leave nothing in the tray, so the tray itself has to go.
            EXPECT_EQ(shown(skills), locks.size() < 2) << "an empty tray";
        }
    }
}

TEST_P(Seats, AMoveThatIsLeftIsALitDot) {
    open(GetParam());
    const engine::Node& row = canvas->at("gameUI/top/Player1/turn");
    struct Case {
        int moves;
        std::vector<float> dots;
    };
    // Positions run from 0 in equal steps: 60 wide for two dots, 80 for three, 100 for four. Fewer
    // than two moves still show two dots, with one or none of them lit. The order counts too, as
    // the row has to shrink again after four.
    const Case cases[] = {
        {2, {0, 60}}, {3, {0, 40, 80}}, {4, {0, 100 / 3.f, 200 / 3.f, 100}}, {1, {0, 60}}, {0, {0, 60}}};
    for (const Case& c : cases) {
        GamePart::GetPlayerInfo(1)->set_remain_play_times(c.moves);
        screen->SetTurn(*GamePart::GetPlayerInfo(1));
        pass(.6f);
        std::vector<float> dots;
        int lit = 0;
        for (const auto& dot : row.children()) {
            const engine::Node* active = dot->find("active");
            // Children without an active node are no dots and do not count.
            if (!active) continue;
            dots.push_back(dot->localPosition().x);
            lit += active->active();
        }
        // Stops here when the numbers differ, as the loop below uses one index for both lists.
        ASSERT_EQ(dots.size(), c.dots.size()) << c.moves;
        for (std::size_t i = 0; i < dots.size(); ++i) EXPECT_NEAR(dots[i], c.dots[i], .01f) << c.moves;
        EXPECT_EQ(lit, c.moves);
    }
}

using Screen = ScreenTest;

TEST_F(Screen, TheTurnBarWarnsBeforeTheTimeIsUp) {
    open(2);
    struct Case {
        float left;
        const char* count;
        bool caption;
        float full;
    };
    // The clock stands still; the test sets it.
    constexpr float Full = 29;
    // The bar is the time left divided by Full, kept within 0 and 1: 40 gives 1, 14.5 / 29 gives
    // .5 and -.1 gives 0. The count takes the place of the caption somewhere between 6.3 and 5.7
    // and drops the fraction, so 5.7 reads 5. Once the time is up the caption is back.
    const Case cases[] = {{40, "", true, 1},
                          {14.5f, "", true, .5f},
                          {6.3f, "", true, 6.3f / Full},
                          {5.7f, "5", false, 5.7f / Full},
                          {.4f, "0", false, .4f / Full},
                          {-.1f, "", true, 0}};
    // The bar that is read below is the one of player 1, so the round has to be his.
    GamePart::Round_Uid = 1;
    Game::game_timer::round_time = 40;
    screen->PlayTimer();
    pass(.6f);
    const std::string bar = "gameUI/top/slider_turn_1/";
    for (const Case& c : cases) {
        Game::game_timer::round_time = c.left;
        pass(.02f);
        EXPECT_EQ(text(bar + "tx_countback"), c.count) << c.left;
        EXPECT_EQ(shown(bar + "tx_process"), c.caption) << c.left;
        EXPECT_NEAR(canvas->at(bar + "img_process").need<engine::Image>().fillAmount(), c.full, .001f);
    }
    // The last case has taken the clock below 0, which ends the round.
    EXPECT_TRUE(GamePart::Round_End);
}

TEST_F(Screen, EverySpecialGoesOffAsWhatItIs) {
    open(2);

    struct Case {
        BlockFunct own, second;
        std::multiset<std::string> blasts;
    };
    // Two horizontal or two vertical ones give a cross, while two equal bombs or lightnings go off
    // as one. Two different kinds each give their own blast.
    const Case cases[] = {{BfHorizontal, BfNormal, {"horizontal"}},
                          {BfHorizontal, BfHorizontal, {"horizontal", "vertical"}},
                          {BkVertical, BkVertical, {"horizontal", "vertical"}},
                          {BkSuperBomb, BkSuperBomb, {"bomb"}},
                          {BkLightning, BkLightning, {"light"}},
                          {BkSuperBomb, BkVertical, {"bomb", "vertical"}}};
    for (const Case& c : cases) {
        const Game::taken_star taken{{3, 3}, BkRed, c.own, c.second, Game::cells{{0, 0}, {6, 6}}};
        screen->PlaySpecial(taken, 0, .5f);
        pass(.6f);
        std::multiset<std::string> seen;
        for (const auto& effect : canvas->at("_eLayer2").children())
            for (const auto& part : effect->children())
                if (part->shown()) {
                    // An effect counts once however many of its parts are shown, and not at all
                    // when they are hidden. As seen is a multiset, a blast that is played twice
                    // would still show.
                    seen.insert(effect->name());
                    break;
                }
        EXPECT_EQ(seen, c.blasts) << c.own << " and " << c.second;
        screen->ClearAllEffect();
    }
}

TEST_F(Screen, SkillsSayWhatTheyAreAbout) {
    open(2);
    const auto signs = [&] {
        std::set<std::string> seen;
        for (const char* sign : {"skill_hammer/pick", "skill_hammer/sign", "skill_refresh/sign"})
            if (shown(std::string("game_skill/") + sign)) seen.insert(sign);
        return seen;
    };
    using Signs = std::set<std::string>;
    screen->PlayTurn();
    // PlayTurn runs first; even so, effect_round must not be shown while a tile is to be picked.
    Game::gSkill_hammer::Show([] {});
    EXPECT_EQ(signs(), Signs{"skill_hammer/pick"});
    EXPECT_FALSE(shown("_eLayer2/effect_round")) << "nothing covers the tiles";
    Game::gSkill_hammer::on_down({3, 3});
    EXPECT_EQ(signs(), Signs{"skill_hammer/sign"});
    // Touching a tile has turned the pick into the sign at once, and the sign has to be gone after
    // 2.1.
    pass(2.1f);
    EXPECT_EQ(signs(), Signs{});
    GamePart::view()->ShowRefresh();
    EXPECT_EQ(signs(), Signs{"skill_refresh/sign"});
    // The refresh sign is still up here, and ClearGame must take it away without any time passing.
    GamePart::ClearGame();
    EXPECT_EQ(signs(), Signs{});
}

TEST_F(Screen, WhoPicksATileTouchesNothingElse) {
    open(2);
    const auto touched = [this] {
        // World positions count from the middle of the canvas and the router from its corner,
        // hence the half canvas size that is added.
        const engine::Vec2 emotes = canvas->at("ExpressionPenel/SetExpression/btn_select").worldPosition();
        return engine::PointerRouter::instance().nodeAt(emotes + engine::World::instance().canvasSize() * .5f)->name();
    };
    EXPECT_EQ(touched(), "btn_select");
    // While a tile is to be picked, the spot of the emote button must hit bottom instead. Cancel
    // gives the button back, and ShowPick for a prop blocks it in the same way.
    Game::gSkill_hammer::Show([] {});
    EXPECT_EQ(touched(), "bottom");
    Game::gSkill_hammer::Cancel();
    EXPECT_EQ(touched(), "btn_select");
    screen->ShowPick(Game::PkLaser);
    EXPECT_EQ(touched(), "bottom");
}

TEST_F(Screen, EverythingElseStaysInReachWhileASkillIsAtWork) {
    open(2);
    const auto reached = [this](const std::string& path) {
        const engine::Vec2 at = canvas->at(path).worldPosition() + engine::World::instance().canvasSize() * .5f;
        const engine::Node* hit = engine::PointerRouter::instance().nodeAt(at);
        // An empty spot gives an empty name, so the check fails on the name and not on a null
        // node.
        return hit ? hit->name() : "";
    };
    // Show gets no callback here. Unlike the pick, which is given one, it must leave the buttons
    // within reach.
    const std::pair<const char*, std::function<void()>> skills[] = {
        {"hammer", [] { Game::gSkill_hammer::Show(); }}, {"shuffle", [] { GamePart::view()->ShowRefresh(); }}};
    for (const auto& [skill, begin] : skills) {
        begin();
        for (const std::string button : {"btn_Left", "btn_Setting"})
            EXPECT_EQ(reached("gameUI/topUI/" + button), button) << skill;
        EXPECT_EQ(reached("ExpressionPenel/SetExpression/btn_select"), "btn_select") << skill;
        // Ends this skill, so that the next one is tried alone.
        GamePart::ClearGame();
    }
}

TEST_F(Screen, BannersAndStarsLetTheFingerThrough) {
    open(2);
    screen->PlayTurn();
    // A star is sent off from each cell, so at .4 the stars, the turn and the cheer are all under
    // way when the cells are probed.
    for (const cell at : Game::cells::all())
        screen->PlayScore(*GamePart::board.GetStar(at), *GamePart::GetPlayerInfo(1), .5f, .6f);
    screen->PlayCheer(1);
    pass(.4f);
    const engine::Vec2 middle = engine::World::instance().canvasSize() * .5f;
    for (const cell at : Game::cells::all()) {
        // pointOf is in the space of the game node. Its transform gives the world position, and
        // middle shifts that to what the router expects.
        const engine::Vec2 point = canvas->at("game").worldTransform().apply(Game::pointOf(at)) + middle;
        const engine::Node* hit = engine::PointerRouter::instance().nodeAt(point);
        ASSERT_TRUE(hit);
        EXPECT_EQ(hit->name(), "toucher") << at.x << ',' << at.y;
    }
}

TEST_F(Screen, TheWinnersColourSpreadsOverTheBoard) {
    open(2);
    // A special tile, so that the count below also shows it becoming a normal one.
    GamePart::board.GetStar({3, 3})->ChangeFun(Game::BkLightning);
    // The session names no tiles any more when this runs.
    GamePart::isINIT = false;
    screen->PlayGameOver(*GamePart::GetPlayerInfo(2));
    const auto painted = [] {
        int tiles = 0;
        for (const cell at : Game::cells::all()) {
            const Game::game_star& star = *GamePart::board.GetStar(at);
            // A tile counts only if it is yellow, normal and has a picture, so a cell left without
            // one is missed in the total.
            tiles += star.kind == Game::BkYellow && star.fun == Game::BfNormal && star.go;
        }
        return tiles;
    };
    // The board may hold yellow tiles from the start, so the count is compared with this one and
    // not with 0. At .9 nothing has changed yet; at 2.4 all cells must be painted.
    const auto before = painted();
    pass(.9f);
    EXPECT_EQ(painted(), before);
    pass(1.5f);
    EXPECT_EQ(painted(), Game::cell_count);
    EXPECT_TRUE(shown("gameUI/top/Light/2/win"));
    EXPECT_EQ(canvas->at("game/view/StarNode").children().size(), Game::cell_count) << "no old pictures are left";
}

/// Players leave in the middle of everything.
TEST_F(Screen, MayEndAtAnyMoment) {
    // Each moment opens a new match, starts these animations together and leaves at another point
    // of their course.
    for (const float moment : {0.f, .1f, .3f, .55f, .9f, 1.3f, 2.1f}) {
        open(2);
        VexMatch3::PlayerInfo& own = *GamePart::GetPlayerInfo(1);
        const Game::star_ref &first = GamePart::board.GetStar({2, 2}), &second = GamePart::board.GetStar({3, 2});
        screen->PlayRound(4);
        screen->PlayGameStart(3.5f);
        screen->PlayTimer();
        screen->PlaySwape({first, second, {2, 2}, {3, 2}, .2f, false, false});
        screen->PlayHand({0, 0}, {0, 1});
        for (const auto kind : {Game::BfHorizontal, Game::BkVertical, Game::BkSuperBomb, Game::BkLightning})
            screen->PlaySpecial({{3, 3}, Game::BkRed, kind, Game::BfNormal, Game::cells{{0, 0}, {6, 6}}}, 0, .5f);
        screen->PlayNewSpecial(*first, {first, second});
        screen->PlayScore(*first, own, .5f, .6f);
        screen->PlayDestroy(*first);
        screen->AddScore(own, 10);
        screen->AddTurn(own);
        screen->ResetTurn();
        screen->PlayHammer({4, 4}, 1);
        screen->PlayRefresh(2);
        screen->PlayGameOver(own);
        pass(moment);
        // The screen and the board go while animations may still be running. For the next 2 the
        // nodes have to do without both.
        screen.reset();
        GamePart::board = {};
        // The scene stays until the next one has been loaded.
        pass(2);
        bool left = false;
        // Loading ends after no fixed number of steps, so the callback is waited for. Another 1
        // then passes, in which anything left over can still show itself.
        HotFixProject::Manager::SceneMgr::LoadScene("scene_main", [&](bool) { left = true; });
        ASSERT_TRUE(stepUntil([&] { return left; }));
        pass(1);
    }
    // Read once, after all the moments. An animation that reached for something already destroyed
    // is found by the text of GoneError.
    for (const LogLines::Line& line : log.lines())
        EXPECT_EQ(line.text.find(engine::GoneError().what()), line.text.npos) << line.text;
}

}  // namespace
