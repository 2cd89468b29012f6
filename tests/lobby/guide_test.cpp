/*
 * Follows the guide's hand through the lobby's panels and does what it shows, to check where it
 * points, what can be touched meanwhile and when it withdraws. A test opens panels, starts the
 * guide through GuidePart, steps the world until the hand has arrived and then taps or presses. A
 * tap goes through the pointer router and so meets whatever lies on top, while press from the base
 * fixture goes straight to a button. The parts are shared instances that outlive a test, so what
 * is put into them has to be taken out again.
 */
#include "core/content/text_manage.h"
#include "core/hub/input_manage.h"
#include "economy/owned/package_part.h"
#include "economy/owned/prop_part.h"
#include "engine/elements/pointer.h"
#include "lobby/frame/home_ctrl.h"
#include "lobby/frame/main_ctrl.h"
#include "lobby/ladder/segment_ctrl.h"
#include "lobby/ladder/segment_up_ctrl.h"
#include "lobby/maps/map_ctrl.h"
#include "lobby/maps/puzzle_ctrl.h"
#include "match/guide/guide_part.h"
#include "match/search/prop_ctrl.h"
#include "match/tutorial/tutorial.h"
#include "progress/map_part.h"
#include "progress/season_part.h"
#include "progress/segment_part.h"
#include "tests/support/lobby_fixture.h"

namespace {

using namespace HotFixProject::Controller;

/// Does what the hand shows.
class LedPlayer : public Lobby {
  protected:
    static constexpr int Map = 2, Piece = 41021;

    // Leaves one thing to do: map 1 has its piece bound already, map 2 still waits for piece
    // 41021, and the pack holds one of that kind.
    LedPlayer() {
        TextManaage::InitSetLanguage();
        const auto map = [](int id, int piece) {
            const auto made = std::make_shared<Props::GetUserMapItem>();
            made->set_map_id(id);
            made->add_user_fragment()->set_id(piece);
            return made;
        };
        MapPart::ins().mapList = {map(1, 41011), map(Map, Piece)};
        // A map that was begun can be opened as well, but has nothing to do.
        MapPart::ins().mapList.front()->mutable_user_fragment(0)->set_status(Props::Bind);
        const auto piece = std::make_shared<Props::PersonalPkgBase>();
        piece->mutable_pkg_content()->set_kind(Piece);
        piece->mutable_pkg_content()->set_amount(1);
        PackagePart::ins().PackList = {piece};
        registerTutorial();
        // One past the last step, so the numbered steps stay silent until a test sets a step
        // itself.
        GuidePart::GuideStep = GuidePart::LastStep + 1;
    }
    // Leaves the running guide first, then drops its factory and empties the shared parts, or the
    // next test would start with these maps, pieces and props.
    ~LedPlayer() override {
        GuidePart::Leave();
        GuidePart::create = nullptr;
        GuidePart::GuideStep = 0;
        MapPart::ins().mapList.clear();
        PackagePart::ins().PackList.clear();
        PropPart::ins().propInfo = {};
        PropPart::ins().IdlePropId = 0;
    }

    static const engine::Node& guide() { return *GuidePart::Ctrl->gameObject; }
    // Compares the middle of the touchable spot with that of the button and allows less than one
    // unit between them. A hidden hand or a missing spot counts as not pointing, so this can be
    // polled while the guide still loads its parts, but not before GuidePart::Ctrl is set.
    static bool pointsAt(const engine::Node& button) {
        const engine::Node* touched = guide().find("toucher/touch");
        return guide().at("hand").shown() && touched &&
               (touched->worldPosition() - button.worldPosition()).length() < 1;
    }
    /// Begins a step and gives its bubble.
    static const engine::Node& guideBubble(int step) {
        // The step has to be set before Init, which begins at it. The wait is needed because
        // guide() dereferences Ctrl.
        GuidePart::GuideStep = step;
        GuidePart::Init();
        EXPECT_TRUE(stepUntil([] { return GuidePart::Ctrl != nullptr; }));
        return guide().at("tips/guide_" + std::to_string(step));
    }
    // World positions count from the middle of the canvas and the router's from its corner: on a
    // canvas of 800 by 600, a node at (0, 0) is pressed at (400, 300).
    static engine::Vec2 onScreen(const engine::Node& node) {
        return node.worldPosition() + engine::World::instance().canvasSize() * .5f;
    }
    static void tap(const engine::Node& place) {
        const engine::Vec2 at = onScreen(place);
        engine::PointerRouter::instance().press(at);
        engine::PointerRouter::instance().release(at);
    }
};

TEST_F(LedPlayer, FindsTheWayFromHomeToANewMapPiece) {
    const engine::Node& home = open<HomeCtrl>();
    const engine::Node& way = home.at("ActivityMune/act_Map");
    EXPECT_FALSE(way.shown()) << "nobody leads there";

    GuidePart::Lead(GameGuide::guide_map());
    ASSERT_TRUE(stepUntil([&] { return way.shown() && GuidePart::Ctrl && pointsAt(way); }));
    const engine::Node& bubble = guide().at("tips/guide_left");
    EXPECT_TRUE(bubble.shown());
    EXPECT_TRUE(stepUntil([&] { return text(bubble, "Text") == TextManaage::GetTextInfo(196); }));
    // The tap lands on another button of the same panel. The hand must not move on from it.
    tap(home.at("ActivityMune/act_Store"));
    EXPECT_TRUE(pointsAt(way)) << "nothing else can be touched";

    tap(way);
    ASSERT_TRUE(stepUntil([&] { return panels.CheckOpen<MapCtrl>(); }));
    const auto& places = panels.GetCtrl<MapCtrl>(false)->gameObject;
    ASSERT_TRUE(stepUntil([&] { return guide().at("hand").shown(); }));
    // The second child belongs to map 2, the second entry of mapList. Map 1 comes before it and
    // would be the wrong answer, as its piece is bound.
    const engine::Node& place = *places->at("mapview/pool").children().at(1);
    EXPECT_TRUE(pointsAt(place.at("btn"))) << "the one that the piece belongs to";
    EXPECT_FALSE(bubble.shown());

    tap(place.at("btn"));
    ASSERT_TRUE(stepUntil([&] { return panels.CheckOpen<PuzzleCtrl>() && !guide().shown(); }));
    EXPECT_FALSE(way.active());
}

TEST_F(LedPlayer, IsPromisedNoRewardThatHeHasAlready) {
    const auto tier = std::make_shared<SegmentPart::SegmentReworadData>();
    tier->levelReward = std::make_shared<Task::LevelReward>();
    // Marks the tier's reward as collected, so the guide has to pass over the steps about it and
    // arrive at the last one without the tier panel.
    tier->levelReward->set_receive_status(Task::RaReceived);
    SegmentPart::ins().SegmentReworadList = {tier};
    const engine::Node& home = open<HomeCtrl>();
    GuidePart::GuideStep = GuidePart::FirstStepAfterTheMatch;
    GuidePart::Init();
    const engine::Node& duel = home.at("ScrollView/Viewport/Content/item1/Mune/btn_1v1");
    EXPECT_TRUE(stepUntil([&] { return GuidePart::GuideStep == GuidePart::LastStep && pointsAt(duel); }));
    EXPECT_FALSE(panels.CheckOpen("SegmentUpCtrl"));
    // The fixture's destructor does not touch SegmentPart, so the test clears the list itself.
    SegmentPart::ins().SegmentReworadList.clear();
}

TEST_F(LedPlayer, SeesHisNewTierOnceAndIsLedToItsRewardFromEverywhere) {
    const auto tier = std::make_shared<SegmentPart::SegmentReworadData>();
    // No levelReward is set here, unlike in the test before, so nothing says that the reward was
    // collected.
    tier->Segmentid = tier->Reworadid = 1;
    SegmentPart::ins().SegmentReworadList = {tier};
    SeasonPart::ins().latestExp = 100;
    // Sent once the list and the experience are in place, since the part works from both when it
    // hears of a new highest tier.
    SegmentPart::ins().OnPartEvent(PartEvent::CHANGE_SEGMENT_HIGHEST, {});
    const engine::Node& frame = open<MainCtrl>();
    GuidePart::GuideStep = GuidePart::FirstStepAfterTheMatch;
    GuidePart::Init();
    SegmentPart::ins().ManagePopPanelOpen();
    const auto news = panels.GetCtrl<SegmentUpCtrl>(false);
    ASSERT_TRUE(stepUntil([&] { return news->State == HotFixProject::Manager::UIState::InitOver; }));

    press(*news->gameObject, "panel/close");
    // Can be polled from the moment the league panel is asked for: its object is null until it has
    // loaded, and the row is null until the list has built it. Tier 1 lies in group 0 of the list.
    const auto awaitReward = [&] {
        const auto league = panels.GetCtrl<SegmentCtrl>(false);
        return stepUntil([&] {
            const engine::Node* reward =
                league->gameObject
                    ? league->gameObject->find("ScrollView/Content/segmentContent/0/Content/1/btn_receive")
                    : nullptr;
            return GuidePart::Ctrl && reward && pointsAt(*reward);
        });
    };
    EXPECT_TRUE(awaitReward()) << "he was faster than the hand";
    EXPECT_FALSE(panels.CheckOpen<SegmentUpCtrl>());

    // Moves the list away and leaves the tab, so the second round has to begin on the home tab and
    // find the reward again from another scroll position.
    panels.GetCtrl<SegmentCtrl>(false)->gameObject->at("ScrollView/Content").setLocalPosition({0, -2000});
    panels.OnMessage<MainCtrl>(MainCtrl::ShowTab, LobbyTab::Home);
    const engine::Node& tab = frame.at("DownMenu/Content/tg_segment");
    ASSERT_TRUE(stepUntil([&] { return pointsAt(tab); }));
    tap(tab);
    EXPECT_TRUE(awaitReward());
    SegmentPart::ins().SegmentReworadList.clear();
    SeasonPart::ins().latestExp = 0;
    // With the list empty and the experience at 0, the event makes the part forget the tier too.
    SegmentPart::ins().OnPartEvent(PartEvent::CHANGE_SEGMENT_HIGHEST, {});
}

TEST_F(LedPlayer, IsLedBackToTheFirstPage) {
    const engine::Node& home = open<HomeCtrl>();
    const engine::Node& duel = home.at("ScrollView/Viewport/Content/item1/Mune/btn_1v1");
    const engine::Node& bubble = guideBubble(GuidePart::LastStep);
    ASSERT_TRUE(stepUntil([&] { return pointsAt(duel) && bubble.shown(); }));
    // Uses press and not tap, because the guide holds back touches beside the hand. The tap
    // further down shows that the light it points at can be touched.
    press(home, "slider/btn_light1");
    ASSERT_TRUE(stepUntil([&] { return pointsAt(home.at("slider/btn_light0")); }));
    EXPECT_FALSE(bubble.shown()) << "there is another match on this page";
    tap(home.at("slider/btn_light0"));
    EXPECT_TRUE(stepUntil([&] { return pointsAt(duel) && bubble.shown(); }));
}

TEST_F(LedPlayer, ReadsADialogWithoutAHandOverIt) {
    PropPart::ins().propInfo = {};
    PropPart::ins().propInfo.prop_tong_list = {{.id = 101, .number = 1}};
    PropPart::ins().IdlePropId = 101;
    open<HomeCtrl>();
    const engine::Node& props = open<PropCtrl>();
    GuidePart::GuideStep = GuidePart::LastStep;
    GuidePart::Init();
    const auto pointed = [] { return GuidePart::Ctrl && guide().at("hand").shown(); };
    ASSERT_TRUE(stepUntil(pointed));
    // Kept while the hand still points, because the same place is probed later when a dialog has
    // covered it.
    const engine::Vec2 place = onScreen(guide().at("toucher/touch"));
    for (const char* path : {"DescribeMenu", "BuyMenu", "BuySuccessful"}) {
        engine::Node& dialog = props.at(path);
        dialog.setActive(true);
        engine::World::instance().step(.02f);
        EXPECT_FALSE(pointed()) << path;
        // The router may return a child of the dialog, so the walk goes up until it meets the
        // dialog, or ends at null if something else was hit.
        const engine::Node* touched = engine::PointerRouter::instance().nodeAt(place);
        while (touched && touched != &dialog) touched = touched->parent();
        EXPECT_EQ(touched, &dialog) << "and he can touch it";

        // Closes the dialog alone. The panel beneath stays open, and the hand must come back
        // before the next dialog is tried.
        InputManage::pressed(true, false);
        engine::World::instance().step(.02f);
        EXPECT_FALSE(dialog.active());
        EXPECT_TRUE(pointed()) << "after " << path;
    }
}

}  // namespace
