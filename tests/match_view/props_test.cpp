/*
 * Plays the props of a match on a test screen and checks what lies on the effect layers while they
 * run and after they end. A use goes through PlayProp as player 1, and time_of gives the moment of
 * its hit, from which the end is reckoned. ClearAllEffect cuts a use short and must leave the
 * layers empty and the tiles in their cells. Other tests follow a player's card as it charges,
 * swells and is used, and the cards that are turned over at the start.
 */
#include <gtest/gtest.h>

#include "board/rules/props/prop_play.h"
#include "core/content/data_manager.h"
#include "engine/elements/controls.h"
#include "engine/elements/skeleton.h"
#include "tests/support/screen_fixture.h"

namespace {

using namespace Game;

class Props : public ScreenTest {
  protected:
    /// What a use has left over the board or under its tiles.
    std::string leftover() const {
        // Gives the name of the first shown child, or an empty text when nothing is left; hidden
        // children do not count.
        for (const char* layer : {"game/view/_eLayer0", "_eLayer1", "_eLayer2", "_eLayer3"})
            for (const auto& child : canvas->at(layer).children())
                if (child->shown()) return child->name();
        return "";
    }
    /// Everything else on the board waits for its use to end.
    void use(const prop_play& play, float seconds) {
        screen->PlayProp(play, *GamePart::GetPlayerInfo(1));
        pass(seconds);
    }
};

TEST_F(Props, AllEndByThemselvesAndAtAnyMoment) {
    open(2);
    GamePart::board.GetStar({1, 2})->ChangeFun(BkLightning);
    // This special tile is the one that fire_special sets off below.
    GamePart::board.GetStar({5, 4})->ChangeFun(BkVertical);
    ny_Random random(1);
    std::vector<prop_play> plays{fire_special(GamePart::board, {5, 4})};
    // find_prop may give null for a number within the range, and such kinds are skipped.
    for (int kind = PkBomb; kind <= PkSrMagician; ++kind)
        if (const prop_row* prop = find_prop(kind)) plays.push_back(prop->choose(GamePart::board, random, {3, 3}));
    // One special and 18 props. Without this check a kind that find_prop no longer knows would go
    // untested unnoticed.
    ASSERT_EQ(plays.size(), 19);
    log.clear();
    for (const prop_play& play : plays) {
        // With a hit at 2, for example, whole is 3.6: the use is seen at .1 and 1.7, may be seen
        // or not at 3.1, and must be over at 3.6, while 5.3 is skipped. After each of these the
        // effects are cleared and the board is checked.
        const float whole = time_of(play).hit + 1.6f;
        for (const float moment : {.1f, 1.7f, 3.1f, 5.3f, whole}) {
            if (moment > whole) continue;
            use(play, moment);
            // The exact comparison holds, since the last moment is a copy of whole.
            if (moment == whole) {
                EXPECT_EQ(leftover(), "") << play.kind << " ends";
            } else if (moment < time_of(play).hit) {
                EXPECT_NE(leftover(), "") << play.kind << " is seen after " << moment;
            }
            screen->ClearAllEffect();
            pass(.6f);
            EXPECT_EQ(leftover(), "") << play.kind << " after " << moment;
            EXPECT_EQ(tilesInPlace(), cell_count) << play.kind << " after " << moment;
        }
    }
    const engine::GoneError gone;
    // The log was cleared before the first play, so a line with either text comes from one of the
    // plays and fails the test.
    for (const LogLines::Line& line : log.lines())
        for (const char* fault : {gone.what(), "has no"}) EXPECT_EQ(line.text.find(fault), line.text.npos) << line.text;
}

TEST_F(Props, TheyStayForTheLastOfManyTargets) {
    open(2);
    prop_play owl{.kind = PkOwl}, punk{.kind = PkSrPunkBoy};
    for (int x = 0; x < 6; ++x) owl.swaps.push_back({{x, 0}, {x, 1}});
    // Four rows with two aims each give eight targets, against the six swaps of the owl.
    for (int y = 0; y < 4; ++y) punk.aims.insert(punk.aims.end(), {{0, y}, {6, y}});
    struct Case {
        const prop_play& play;
        float last;  // when the last target is done
        std::string figure;
    };
    for (const Case& c : {Case{owl, 6.8f, "_eLayer2/eagle/spine"}, {punk, 4, "_eLayer2/205/spine"}}) {
        use(c.play, c.last);
        const auto& figure = canvas->at(c.figure).need<engine::SkeletonGraphic>();
        // When the last target is done, the figure must still have more than .2 left of the
        // animation it plays.
        EXPECT_LT(figure.time() + .2f, figure.length(figure.playing())) << c.figure << " has gone";
        // The two waits add up to the hit plus .1, and by then the layers must be empty.
        pass(time_of(c.play).hit - c.last + .1f);
        EXPECT_EQ(leftover(), "");
    }
}

TEST_F(Props, TheOwnOneIsAButtonWhileItIsCharged) {
    open(2);
    const auto charge = [&](std::int64_t uid, int energy) {
        VexMatch3::PlayerInfo& info = *GamePart::GetPlayerInfo(uid);
        info.mutable_props()->set_energy_points(energy);
        screen->SetTool(info);
    };
    const std::string own = "gameUI/top/Player1/skill/", other = "gameUI/top/Player2/skill/";
    charge(1, 9);
    // Player 2 is fully charged and still gets no button; only the card of player 1 may have one
    // here.
    charge(2, 10);
    EXPECT_EQ(text(own + "tx_value"), "9/10");
    EXPECT_FALSE(shown(own + "btn_use"));
    EXPECT_FALSE(shown(other + "btn_use"));
    charge(1, 10);
    EXPECT_TRUE(shown(own + "btn_use"));

    // The round is now that of player 1, and his charged card has grown after .5. Falling back to
    // 9 must restore its size at once, with no time passing.
    GamePart::Round_Uid = 1;
    pass(.5f);
    EXPECT_GT(canvas->at(own).scale().x, 1.05f) << "it swells";
    charge(1, 9);
    EXPECT_EQ(canvas->at(own).scale().x, 1) << "the server knows of less";

    for (const bool again : {true, false}) {
        charge(1, 0);
        screen->UseProp(*GamePart::GetPlayerInfo(1));
        EXPECT_FALSE(canvas->at(own + "btn_use").need<engine::Button>().interactable());
        pass(.3f);
        // The new charge comes .3 into the use and the check at .7: the end of the old use must
        // not hide a button that has been charged again.
        if (again) charge(1, 10);
        pass(.4f);
        EXPECT_EQ(shown(own + "btn_use"), again);
    }
}

TEST_F(Props, TheirPartsLieOnTheirLayers) {
    open(2);
    struct Case {
        prop_play play;
        float moment;
        std::string part;
    };
    const Case cases[] = {
        {{.kind = PkBalloon, .aims = {{1, 0}, {3, 0}, {5, 0}}}, 2.5f, "_eLayer1/b1"},
        {{.kind = PkSrPunkBoy, .aims = {{1, 1}, {2, 2}}, .second_stage = true, .hit = {{2, 2}}},
         .5f,
         "game/view/_eLayer0/Image"},
    };
    for (const Case& c : cases) {
        use(c.play, c.moment);
        const engine::Node* part = canvas->find(c.part);
        // find gives null for a path that is not there, so the part is tested before it is asked
        // whether it is shown.
        EXPECT_TRUE(part && part->shown()) << c.part;
        screen->ClearAllEffect();
    }

    use({.kind = PkSrEmperor, .aims = {{1, 1}, {2, 1}, {3, 1}}, .colour = BkBlue}, 2.55f);
    std::vector<std::string> parts;
    for (const auto& part : canvas->at("_eLayer2/203").children())
        if (part->shown()) parts.push_back(part->name());
    // Later children are drawn over earlier ones: for the three aims there are three tiles, and
    // then three flashes above them.
    EXPECT_EQ(parts, (std::vector<std::string>{"spine", "3", "3", "3", "spine", "spine", "spine"}))
        << "flashes lie over the tiles";
}

class Beginning : public Props, public testing::WithParamInterface<int> {};
INSTANTIATE_TEST_SUITE_P(Both, Beginning, testing::Values(2, 4));

TEST_P(Beginning, CardsLieFaceDownAndTurnOver) {
    // Saved and loaded before the match opens, so that the table is there when the cards are made.
    DataManager::save_file("01_Prop.txt", "1", R"({"value": [{"ID": 101, "Quality": 3}]})");
    DataManager::load_file("01_Prop.txt");
    open(GetParam());
    for (VexMatch3::PlayerInfo& info : GamePart::player_list) info.mutable_props()->set_props_kind(GameCommon::PkBomb);
    screen->PlayGameStart(1);
    const auto faces = [&](const char* face) {
        int seen = 0;
        // A child without such an icon is no card and is passed over; a hidden face adds 0.
        for (const auto& child : canvas->at("_eLayer2").children())
            if (const engine::Node* card = child->find(std::string("icon/") + face)) seen += card->shown();
        return seen;
    };
    struct Moment {
        float wait;
        int backs, pictures;
        bool own;
    };
    const int all = GetParam();
    // The waits add up: the backs are seen at .8, the pictures at 1.4, and at 3.4 neither, with
    // the player's own skill now shown at the top.
    for (const Moment& moment : {Moment{.8f, all, 0, false}, {.6f, 0, all, false}, {2, 0, 0, true}}) {
        pass(moment.wait);
        EXPECT_EQ(faces("wenhao"), moment.backs);
        EXPECT_EQ(faces("icon"), moment.pictures);
        EXPECT_EQ(shown("gameUI/top/Player1/skill"), moment.own);
    }
}

}  // namespace
