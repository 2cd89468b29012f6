/*
 * Checks scrolling lists, grids and page controls by building small node trees, moving them with a
 * finger or raw touch events, and comparing places after a number of frames. Time moves only
 * through frames(), so speeds and glides do not depend on the machine. Lists holds the window,
 * content and template that the tests share; Rows and Chat add lists of rows that may report their
 * height late, and Centring adds children to snap to. Some tests expect exact places, others drag
 * at random from a fixed seed and check rules that must hold after each frame.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <random>

#include "core/hub/frame_hub.h"
#include "engine/elements/pointer.h"
#include "engine/scene/canvas.h"
#include "engine/scene/layout.h"
#include "engine/scene/world.h"
#include "ui/lists/ny_scrollview.h"
#include "ui/lists/scroll_view_dynamic.h"
#include "ui/lists/scroll_view_general.h"
#include "ui/lists/scroll_view_multi.h"
#include "ui/lists/scroll_view_rank.h"
#include "ui/touch/centring.h"
#include "ui/touch/scroll_page.h"
#include "ui/touch/scroll_view.h"

namespace {

using engine::Node;
using engine::Vec2;

// A window 600 high, content of the same size and a cell of 100 as template. Many numbers below
// follow from these: ten cells in one column are 1000 high and can move 400.
class Lists : public testing::Test {
  protected:
    Lists() {
        engine::World::reset();
        nyFramework::ny_update::make();
        viewport = add("viewport", nullptr, {400, 600});
        content = add("content", viewport.get(), {400, 600});
        cell = add("cell", content.get(), {100, 100});
    }
    ~Lists() override { engine::World::reset(); }

    static engine::Ref<Node> add(const std::string& name, Node* parent, Vec2 size) {
        const engine::Ref<Node> node = Node::make(name);
        node->setParent(parent ? parent : &engine::World::instance().sceneRoot());
        node->setSize(size);
        return node;
    }
    static void frames(int count, float seconds = 1 / 60.f) {
        for (int i = 0; i < count; ++i) engine::World::instance().step(seconds);
    }
    /// Real fingers reach the lists from now on.
    void makeScreen(float height = 1334) const {
        engine::World::instance().setCanvasSize({750, height});
        viewport->add<engine::Canvas>();
        frames(1);
    }

    engine::Ref<Node> viewport, content, cell;
};

struct Cell : BaseItem {
    // Keeps the number it has on waking, which lets a test see that Count is set before Awake.
    void Awake() override { wokenAs = Count; }
    void ReceiveEvent(const std::string& event, const engine::Data&) override { heard = event; }
    std::string heard;
    int wokenAs = -1;
};

/// A row that reports when it is told to.
struct Row : ny_ScrollviewItem {
    explicit Row(int rowHeight, bool late = false) : height(static_cast<float>(rowHeight)), waits(late) {}
    void RefreshData(Node& view) override {
        view.setSize({400, height});
        // A late row leaves this to the test, which can so choose the order of the reports.
        if (!waits) RefreshFinish();
    }
    float height;
    bool waits;
};

TEST_F(Lists, AGridPlacesItsCellsAndUsesThemAgain) {
    ScrollView_Multi<Cell> list(*content, cell.get(), true);
    list.setView.ConstrainCout = 3;
    list.setView.spacing = {10, 20};
    list.setView.paddingtop = 5;
    for (int i = 0; i < 4; ++i) list.Add();
    // Column 0 of the second row: x is half a cell, y is 5 + 100 + 20 + 50 = 175 downwards.
    EXPECT_EQ(list.items()[3]->gameObject->localPosition(), (Vec2{50, -175})) << "first of the second row";
    // Three cells and two gaps make 300 + 20 = 320; two rows, a gap and the padding make 200 + 20
    // + 5 = 225.
    EXPECT_EQ(content->size(), (Vec2{320, 225}));
    EXPECT_EQ(list.GetItem([](const Cell& item) { return item.wokenAs == 3; }), list.items()[3]);

    const Node* first = list.items()[0]->gameObject.get();
    list.Clear();
    EXPECT_EQ(list.Add()->gameObject.get(), first);
    EXPECT_TRUE(first->active());

    list.ToItemEvent("hello");
    EXPECT_EQ(list.GetItem([](const Cell& item) { return item.heard == "hello"; }), list.items()[0]);
    content->destroy();
    EXPECT_TRUE(list.items().empty());
}

TEST_F(Lists, AGridTakesTheChildrenThatAreThere) {
    for (int i = 0; i < 4; ++i) add("child", content.get(), {50, 50});
    struct Case {
        int first, number, count;
        std::size_t shown, waiting;
    };
    // With the cell there are five children. The first case shows them all; a count of 3 shows
    // three and keeps two waiting; the third starts at child 1 and takes two, leaving the others
    // out of both lists; a start past the end still shows one.
    for (const Case& wanted : {Case{0, 0, 0, 5, 0}, {0, 0, 3, 3, 2}, {1, 2, 9, 2, 0}, {10, 0, 0, 1, 0}}) {
        ScrollView_Multi<Cell> list(*content, nullptr, false);
        list.Show(wanted.first, wanted.number, wanted.count);
        EXPECT_EQ(list.items().size(), wanted.shown) << wanted.first;
        EXPECT_EQ(list.waiting().size(), wanted.waiting) << wanted.first;
        list.Clear();
        // After Clear the shown and the waiting children can all be handed out again; without a
        // template Add then gives nothing.
        for (std::size_t i = 0; i < wanted.shown + wanted.waiting; ++i) EXPECT_TRUE(list.Add());
        EXPECT_FALSE(list.Add()) << "there is nothing to make another one of";
    }
}

TEST_F(Lists, AGridBringsACellIntoView) {
    ScrollView_Multi<Cell> list(*content, cell.get(), true);
    const auto placeOf = [&](int index) {
        list.SetRect(index);
        return content->offset().y;
    };
    for (int i = 0; i < 3; ++i) list.Add();
    EXPECT_EQ(placeOf(1), 0);
    // The content is 300 high, and 300 - 600 = -300 brings its lower edge to that of the window.
    EXPECT_EQ(placeOf(2), -300) << "the last one stands at the end, even of a short list";
    for (int i = 3; i < 20; ++i) list.Add();
    // Five cells above make 500, and 50 of that stay in sight, half of cell 4. For cell 18 the
    // same sum gives 1750, which is cut to the end, 2000 - 600 = 1400.
    EXPECT_EQ(placeOf(5), 450);
    EXPECT_EQ(placeOf(18), 1400);
    EXPECT_EQ(placeOf(0), 0);
}

TEST_F(Lists, ACellsEventMayEndItsList) {
    auto list = std::make_unique<ScrollView_Multi<Cell>>(*content, cell.get(), true);
    std::string heard;
    // The action is stored in the list that it destroys. The list has to keep the action and the
    // event alive until the call returns, for both the captured text and the event are read after
    // the list is gone.
    list->itemAction = [&, text = std::string("a text that must outlive the list")](const auto& event, const auto&) {
        list = nullptr;
        heard = event + text;
    };
    list->Add()->SendEvent("click: ");
    EXPECT_EQ(heard, "click: a text that must outlive the list");
}

TEST_F(Lists, DraggingIsDampedOutsideAndSpringsBack) {
    ScrollView_Multi<Cell> list(*content, cell.get(), true);
    for (int i = 0; i < 10; ++i) list.Add();
    ASSERT_EQ(list.GetDistance(), 400);
    ListDrag& drag = *list.drag();
    struct Step {
        float from, delta, to;
    };
    // The range is 0 to 400. A step of 300 is worth only 200, even inside it. A step that leads
    // outside counts six tenths: -100 gives -60, and 350 by 100 gives 410. From 380 outside, 200
    // more move it by just 12.
    for (const Step step : {Step{0, 300, 200}, Step{0, -100, -60}, Step{350, 100, 410}, Step{-380, -200, -392}}) {
        drag.setPlace(step.from);
        drag.step({0, step.delta});
        EXPECT_FLOAT_EQ(drag.place(), step.to) << step.from << " by " << step.delta;
    }

    drag.begin();
    drag.setPlace(-90);
    drag.release();
    frames(1);
    // From 90 outside, a sixtieth of a second at 3000 gives back 50. The other 40 take less than a
    // frame, and the place stops at 0 without swinging over.
    EXPECT_FLOAT_EQ(drag.place(), -40) << "3000 units a second";
    frames(3);
    EXPECT_EQ(drag.place(), 0);

    drag.step({0, 100});
    drag.release();
    frames(1);
    // The step led from 0 to 100, and the first frame after the release adds as much again; the
    // flight then stops at the far end, 400.
    EXPECT_FLOAT_EQ(drag.place(), 200) << "inertia begins with the last step";
    frames(200);
    EXPECT_EQ(drag.place(), 400);
}

TEST_F(Lists, AFlingGoesEquallyFarHoweverOftenTheFingerIsSeen) {
    makeScreen();
    ScrollView_Multi<Cell> list(*content, cell.get(), true);
    for (int i = 0; i < 100; ++i) list.Add();
    engine::PointerRouter& finger = engine::PointerRouter::instance();
    // 20 units in a frame; the finger leaves when a quarter of the next one is over.
    const auto fling = [&](int looksPerFrame) {
        list.SetRect(0);
        Vec2 at{375, 400};
        const auto moveOn = [&](int looks) {
            for (int i = 0; i < looks; ++i) finger.move(at += {0, 20.f / static_cast<float>(looksPerFrame)});
        };
        finger.press(at);
        for (int frame = 0; frame < 8; ++frame) {
            moveOn(looksPerFrame);
            frames(1);
        }
        // Of 1 look this is none, of 4 it is 1, of 16 it is 4, so the finer fingers go 5 units
        // more with no frame after them. That part of a frame must not be taken for a whole one's
        // speed.
        moveOn(looksPerFrame / 4);
        finger.release(at);
        const float left = list.drag()->place();
        frames(120);
        return list.drag()->place() - left;
    };
    const float once = fling(1);
    // The speed falls evenly from 20 a frame to nothing in 60 frames, which sums to 20 * 61 / 2 =
    // 610.
    EXPECT_NEAR(once, 610, 5) << "a second, slower and slower";
    EXPECT_NEAR(fling(4), once, 1);
    EXPECT_NEAR(fling(16), once, 1);
}

TEST_F(Lists, AFingerThatRestedThrowsNothing) {
    makeScreen();
    ScrollView_Multi<Cell> grid(*content, cell.get(), true);
    for (int i = 0; i < 100; ++i) grid.Add();
    // The rows are hung over the grid in the same window, so the finger reaches them first, and
    // the grid once they are destroyed.
    const engine::Ref<Node> rows = add("rows", viewport.get(), {400, 600}), row = add("row", rows.get(), {400, 100});
    ny_Scrollview list(*rows, {});
    list.AddItem(*row);
    std::vector<ny_Scrollview::ItemPtr> items;
    for (int i = 0; i < 100; ++i) items.push_back(std::make_shared<Row>(100));
    list.SetDatas(items, 0);

    engine::PointerRouter& finger = engine::PointerRouter::instance();
    const auto movesOn = [&](const Node& moved, int rest) {
        Vec2 at{375, 500};
        finger.press(at);
        for (int i = 0; i < 8; ++i) {
            finger.move(at += {0, 20});
            frames(1);
        }
        frames(rest);
        // The release lies 3 units on from the last move. After 60 still frames this small jump
        // must not start a flight.
        finger.release(at += {0, 3});
        const float left = moved.localPosition().y;
        frames(120);
        return moved.localPosition().y - left;
    };
    EXPECT_GT(movesOn(*list.Content, 0), 100);
    EXPECT_EQ(movesOn(*list.Content, 60), 0);
    rows->destroy();
    EXPECT_GT(movesOn(*content, 0), 100);
    EXPECT_EQ(movesOn(*content, 60), 0);
}

TEST_F(Lists, ALongListBindsOnlyTheRowsInSight) {
    viewport->setSize({400, 400});
    SetView view;
    view.ConstrainCout = 2;
    ScrollView_Dynamic list(*content, *cell, view);
    std::vector<ScrollView_Dynamic::ItemPtr> items;
    for (int i = 0; i < 40; ++i) items.push_back(std::make_shared<Cell>());
    list.AddList(items, false);
    const auto bound = [&] {
        std::pair<int, int> range{-1, -1};
        for (const auto& item : items)
            if (item->gameObject) range = {range.first < 0 ? item->Count : range.first, item->Count};
        return range;
    };
    // Twenty rows of two cells, four rows in sight: rows 0 to 5 have views, two more than are
    // seen.
    EXPECT_EQ(bound(), std::pair(0, 11));
    list.drag().setPlace(500);
    // At 500, rows 5 to 8 are in sight; two more on either side make rows 3 to 10, which are cells
    // 6 to 21.
    EXPECT_EQ(bound(), std::pair(6, 21));
    list.drag().setPlace(-150);
    EXPECT_EQ(bound(), std::pair(6, 21)) << "pulled past the start nothing changes";

    std::string pulled;
    list.PullDownAction = [&](bool farEnd) { pulled += farEnd ? "end " : "start "; };
    const float end = list.GetDistance();
    // The range is 0 to 1600. From 1590 a step of 20 leaves it at the far end, from -190 the pull
    // is past the start, and from 300 it stays inside and reports nothing.
    for (const auto& [from, step] : {std::pair{end - 10, 20.f}, {-190.f, -20.f}, {300.f, 20.f}}) {
        list.drag().begin();
        list.drag().setPlace(from);
        list.drag().step({0, step});
        ny_toucher::of(*viewport).event_up.raise({});
    }
    EXPECT_EQ(pulled, "end start ");
    list.Remove(items[0]);
    EXPECT_EQ(items[1]->Count, 0);
}

TEST_F(Lists, APullMayEndItsList) {
    auto list = std::make_unique<ScrollView_Dynamic>(*content, *cell);
    // The action destroys the list that owns it while that list is still handling the release. The
    // frames afterwards would run whatever it had left behind.
    list->PullDownAction = [&](bool) { list = nullptr; };
    list->drag().step({0, 20});
    ny_toucher::of(*viewport).event_up.raise({});
    frames(2);
    EXPECT_EQ(list, nullptr);
}

TEST_F(Lists, SectionsAreStackedUnderEachOther) {
    cell->destroy();
    for (const float height : {300.f, 500.f}) add("section", content.get(), {400, height});
    hangFromCorner(*content, {0, 1});
    ScrollView_Rank list(*content);
    list.setView.paddingtop = 120;
    list.setView.paddingbottom = 30;
    list.setView.spacing = {0, 40};
    list.Init();
    list.Add(*content->children()[0]);
    list.SetViewMethod();
    // The padding, the first section and a gap: 120 + 300 + 40 = 460.
    EXPECT_EQ(content->children()[1]->localPosition(), (Vec2{0, -460}));
    // A gap follows each section, the last one too: 120 + 340 + 540 + 30 = 1030.
    EXPECT_EQ(content->size().y, 1030);
}

TEST_F(Lists, AMovedRectangleStaysWithinItsLimits) {
    content->setSize({400, 1000});
    ScrollView_General<Cell> list(*content, cell.get(), content.get());
    list.SetResetRect(true);
    // The content is 400 higher than the window and its offset counts from the middle, so it runs
    // from -200 to 200.
    EXPECT_EQ(content->offset().y, 200);
    list.SetRect(-900);
    EXPECT_EQ(content->offset().y, -200);
}

class Rows : public Lists {
  protected:
    std::unique_ptr<ny_Scrollview> make(ny_Scrollview::SVConfig config = {}) {
        auto list = std::make_unique<ny_Scrollview>(*viewport, config);
        list->AddItem(*cell);
        return list;
    }
};

TEST_F(Rows, AreChainedInWhateverOrderTheyReport) {
    for (const std::vector<int>& order : {std::vector{0, 1, 2}, std::vector{2, 0, 1}}) {
        const auto list = make({.top = 20});
        std::vector<std::shared_ptr<Row>> rows;
        for (const int height : {100, 60, 80}) rows.push_back(std::make_shared<Row>(height, true));
        list->SetDatas({rows.begin(), rows.end()}, 0);
        for (const int i : order) rows[static_cast<std::size_t>(i)]->RefreshFinish();
        EXPECT_EQ(list->Content->localPosition().y, 280);
        EXPECT_EQ(rows[0]->gameObject->localPosition().y, -50);
        // Rows are placed by their middles with gaps of 10: 100 + 10 + 30 = 140, and for the next
        // 170 + 10 + 40 = 220.
        EXPECT_EQ(rows[1]->gameObject->localPosition().y, -140);
        EXPECT_EQ(rows[2]->gameObject->localPosition().y, -220);
    }
}

TEST_F(Rows, ThatReportAfterTheyLostTheirViewHaveToReportAgain) {
    const auto list = make();
    std::vector<ny_Scrollview::ItemPtr> rows;
    for (int i = 0; i < 40; ++i) rows.push_back(std::make_shared<Row>(100, i == 2));
    list->SetDatas(rows, 0);
    // Row 2 loses its view at the far end, so its report there counts for nothing; back at the
    // start it has to report for the new view.
    list->SetValue(1);
    rows[2]->RefreshFinish();
    list->SetValue(0);
    // A row not yet placed has an x other than 0. Row 3 reports at once, but its place depends on
    // the height of row 2, so both wait.
    const auto isPlaced = [&](std::size_t row) { return rows[row]->gameObject->localPosition().x == 0; };
    EXPECT_FALSE(isPlaced(2) || isPlaced(3));
    rows[2]->RefreshFinish();
    EXPECT_TRUE(isPlaced(2) && isPlaced(3));
}

TEST_F(Rows, ShowTheWantedPartAndFollowTheEnd) {
    const auto list = make();
    std::vector<ny_Scrollview::ItemPtr> rows;
    for (int i = 0; i < 100; ++i) rows.push_back(std::make_shared<Row>(100));
    // Ten rows have views, so the first can be 0 to 90, and .5 gives 45.
    for (const auto& [place, first] : {std::pair{0.f, 0}, {.5f, 45}, {1.f, 90}}) {
        list->SetDatas(rows, place);
        EXPECT_EQ(list->shown().front()->Index, first) << place;
        EXPECT_EQ(list->shown().size(), 10u);
    }
    list->SetDatas(list->datas(), 1);
    EXPECT_EQ(list->shown().size(), 10u) << "its own rows once more";
    list->AddData(std::make_shared<Row>(50));
    EXPECT_EQ(list->shown().back()->Index, 100);
    const Node& last = *list->shown().back()->gameObject;
    EXPECT_EQ(last.localPosition().y - 25 + list->Content->localPosition().y, -300) << "on the lower edge";
}

TEST_F(Rows, FillTheListHoweverLowTheyAre) {
    for (const float place : {0.f, .5f, .97f, 1.f}) {
        // Four rows of 50 cover a third of the window, so the list has to make more views than
        // init_count; 12 fill it, and the limit of 14 leaves two to spare.
        const auto list = make({.spacing = 0, .init_count = 4});
        std::vector<ny_Scrollview::ItemPtr> rows;
        for (int i = 0; i < 40; ++i) rows.push_back(std::make_shared<Row>(50));
        list->SetDatas(rows, place);
        const auto edge = [&](const ny_Scrollview::ItemPtr& row, float side) {
            return row->gameObject->localPosition().y + side * 25 + list->Content->localPosition().y;
        };
        EXPECT_GE(edge(list->shown().front(), 1), 300) << place;
        EXPECT_LE(edge(list->shown().back(), -1), -300) << place;
        EXPECT_LE(list->shown().size(), 14u) << place;
    }
}

TEST_F(Rows, AreNotShownByAListThatHasLostItsTemplates) {
    const auto list = make();
    const std::vector<ny_Scrollview::ItemPtr> rows{std::make_shared<Row>(100), std::make_shared<Row>(50)};
    list->Clear(true);
    list->SetDatas(rows, 0);
    EXPECT_TRUE(list->shown().empty());
    list->SetItems({cell});
    list->SetDatas(rows, 0);
    EXPECT_EQ(list->shown().size(), 2u);
    // With its nodes gone the list must still take new data, and show none of it.
    viewport->destroy();
    list->AddData(std::make_shared<Row>(50));
    EXPECT_TRUE(list->shown().empty());
}

TEST_F(Rows, APullFollowsTheFingerLessAndLess) {
    const auto list = make();
    std::vector<ny_Scrollview::ItemPtr> rows;
    for (int i = 0; i < 20; ++i) rows.push_back(std::make_shared<Row>(100));
    list->SetDatas(rows, 0);
    ny_toucher& finger = ny_toucher::of(*viewport);
    const float rest = list->Content->localPosition().y;
    finger.event_down.raise({});
    // At rest the finger is followed fully, so the first move is worth 200. That is half of a band
    // of 400, so the next 100 count 50.
    finger.event_move.raise({0, -200});
    finger.event_move.raise({0, -100});
    EXPECT_FLOAT_EQ(list->Content->localPosition().y, rest - 250) << "half as far at half the band";
    finger.event_up.raise({});
    frames(30);
    EXPECT_FLOAT_EQ(list->Content->localPosition().y, rest);
}

TEST_F(Rows, FlyOnlyAShortWayPastAnEnd) {
    for (const auto& [end, flick] : {std::pair{0.f, -60.f}, {1.f, 60.f}}) {
        const auto list = make();
        std::vector<ny_Scrollview::ItemPtr> rows;
        for (int i = 0; i < 60; ++i) rows.push_back(std::make_shared<Row>(100));
        list->SetDatas(rows, end);
        frames(1);
        ny_toucher& finger = ny_toucher::of(*viewport);
        const float rest = list->Content->localPosition().y;
        finger.event_down.raise({});
        // No frame passes between move and release, which makes this a fast throw outwards. One
        // frame later the rows stand 50 past the end, not the 60 of the move, and then they come
        // back.
        finger.event_move.raise({0, flick});
        finger.event_up.raise({});
        frames(1);
        EXPECT_FLOAT_EQ(list->Content->localPosition().y, rest + std::copysign(50.f, flick));
        frames(60);
        EXPECT_FLOAT_EQ(list->Content->localPosition().y, rest);
    }
}

TEST_F(Rows, StayTogetherWhateverTheFingerDoes) {
    using Type = ny_Scrollview::SVType;
    ny_toucher& finger = ny_toucher::of(*viewport);
    std::mt19937 generator(7);
    const auto random = [&](int low, int high) { return std::uniform_int_distribution(low, high)(generator); };
    for (int round = 0; round < 40; ++round) {
        const bool startAt0 = round % 2 == 0;
        const Type type = round % 4 < 2 ? Type::TOP : Type::BOTTOM;
        // The change in number from a row to the one below it. Numbers grow downwards when
        // startAt0 and TOP are both true or both false, as in rounds 0 and 3; in rounds 1 and 2
        // they grow upwards.
        const int step = startAt0 == (type == Type::TOP) ? 1 : -1;
        const auto list = make({.type = type, .startAt0 = startAt0, .init_count = 12});
        std::vector<ny_Scrollview::ItemPtr> rows;
        for (int i = 0; i < 40; ++i) rows.push_back(std::make_shared<Row>(random(80, 200)));
        list->SetDatas(rows, static_cast<float>(random(0, 4)) / 4);
        // Neighbours differ by one in number, and their middles lie half of both heights and the
        // gap of 10 apart: 50 + 90 + 10 = 150 for rows of 100 and 180.
        const auto expectChain = [&] {
            const auto& shown = list->shown();
            for (std::size_t i = 1; i < shown.size(); ++i) {
                const Node &above = *shown[i - 1]->gameObject, &below = *shown[i]->gameObject;
                ASSERT_EQ(shown[i]->Index - shown[i - 1]->Index, step);
                ASSERT_NEAR(above.localPosition().y - below.localPosition().y,
                            (above.size().y + below.size().y) / 2 + 10, .01f);
            }
        };
        for (int drag = 0; drag < 10; ++drag) {
            finger.event_down.raise({});
            const auto way = static_cast<float>(random(-90, 90));
            for (int i = random(1, 20); i > 0; --i) {
                finger.event_move.raise({0, way});
                frames(1);
                expectChain();
            }
            finger.event_up.raise({});
            frames(random(0, 90));
            list->AddData(std::make_shared<Row>(random(80, 200)));
            expectChain();
        }
        // Time for flight and spring to end. Only at rest must the rows fill the window, since a
        // pull may show the space past an end.
        frames(200);
        const auto edge = [&](const ny_Scrollview::ItemPtr& row, float side) {
            const Node& view = *row->gameObject;
            return view.localPosition().y + side * view.size().y / 2 + list->Content->localPosition().y;
        };
        EXPECT_GE(edge(list->shown().front(), 1), 299.9f) << "the rows fill the whole list, " << round;
        EXPECT_LE(edge(list->shown().back(), -1), -299.9f) << round;
    }
}

/// A row whose height is known a moment after it was filled, like that of a text in a bubble.
struct LateRow : Row {
    using Row::Row;
    // The view may keep another row's height until the timer runs, so the list meets rows whose
    // size changes after they were bound.
    void RefreshData(Node&) override {
        nyFramework::ny_update::doLater(
            timers,
            [this] {
                gameObject->setSize({400, height});
                RefreshFinish();
            },
            0);
    }
    // A report still waiting would size a view that the row no longer has.
    void OnRecycle() override { timers.clear(); }
    nyFramework::Timers timers;
};

/// A chat, as its reader sees it.
class Chat : public Lists {
  protected:
    // Numbers of the uppermost and the lowest placed row and their outer edges, measured from the
    // window's middle; first and last are -1 when no row is placed.
    struct Seen {
        int first, last;
        float upper, lower;
    };

    void open(float listHeight, int rowsWithViews) {
        viewport->setSize({400, listHeight});
        list = std::make_unique<ny_Scrollview>(
            *viewport, ny_Scrollview::SVConfig{.spacing = 0, .top = 40, .bottom = 40, .init_count = rowsWithViews});
        list->AddItem(*cell);
    }
    int random(int low, int high) { return std::uniform_int_distribution(low, high)(generator); }
    // About one line in ten is 400 to 700 high, more than the whole of the smallest window, 296.
    std::shared_ptr<Row> line() { return std::make_shared<LateRow>(random(0, 9) ? random(70, 180) : random(400, 700)); }

    float screenY(int row) const {
        return list->datas().at(static_cast<std::size_t>(row))->gameObject->localPosition().y +
               list->Content->localPosition().y;
    }
    /// The rows that stand in the list, one below the other.
    Seen seen() const {
        Seen all{-1, -1, 0, 0};
        for (const auto& row : list->datas()) {
            if (!row->gameObject || row->gameObject->localPosition().x != 0) continue;
            const float half = row->gameObject->size().y / 2, upper = screenY(row->Index) + half;
            // The range starts one number before the first row, so that the two checks below hold
            // for it as for the others.
            if (all.first < 0) all = {row->Index, row->Index - 1, upper, upper};
            EXPECT_EQ(row->Index, all.last + 1);
            EXPECT_NEAR(upper, all.lower, .05f);
            all.last = row->Index;
            all.lower = upper - 2 * half;
        }
        return all;
    }
    /// Nothing is empty where another row could stand.
    void expectFilled() const {
        const Seen now = seen();
        const float edge = viewport->size().y / 2 - .05f;
        // Row 0 and the last row may have empty space beyond them. If there are rows but none is
        // placed, the second check fails, because last + 1 and lower are both 0.
        EXPECT_TRUE(now.first <= 0 || now.upper >= edge) << now.first << " begins at " << now.upper;
        EXPECT_TRUE(now.last + 1 == static_cast<int>(list->datas().size()) || now.lower <= -edge)
            << now.last << " ends at " << now.lower;
    }
    void watch(int count) const {
        for (int i = 0; i < count && !HasFailure(); ++i) {
            frames(1);
            expectFilled();
        }
    }
    void swipe() {
        engine::PointerRouter& finger = engine::PointerRouter::instance();
        Vec2 at{375, engine::World::instance().canvasSize().y / 2};
        const auto way = static_cast<float>(random(-100, 100));
        finger.press(at);
        for (int i = random(1, 12); i > 0; --i) {
            finger.move(at += {0, way});
            watch(1);
            if (random(0, 9) == 0) list->AddData(line());
        }
        finger.release(at);
        watch(random(0, 60));
    }
    /// Several at once.
    void receive(bool own) {
        const Seen before = seen();
        const int count = static_cast<int>(list->datas().size()), reads = (before.first + before.last) / 2;
        // The last row's lower edge rests here, above the margin of 40: at -486 in a window of
        // 1052. The row in the middle of those seen stands for the one being read.
        const float end = 40 - viewport->size().y / 2, place = screenY(reads);
        for (int i = random(1, 3); i > 0; --i) list->AddData(line(), own);
        watch(1);
        const Seen now = seen();
        // The player's own line leads to the end from wherever he reads; those of others do so if
        // he was there already, within 1 unit.
        if (own || (before.last == count - 1 && before.lower >= end - 1)) {
            EXPECT_EQ(now.last + 1, static_cast<int>(list->datas().size())) << "the newest is seen";
            EXPECT_GE(now.lower, end - .05f);
        } else if (before.last < count - 1 || before.lower < end - 70) {
            // With the last row in sight 1 to 70 units short of the end, neither rule is checked.
            // Farther up, the row being read must not move at all.
            EXPECT_EQ(screenY(reads), place) << "older ones stay where they are read";
        }
    }

    std::mt19937 generator{7};
    std::unique_ptr<ny_Scrollview> list;
};

TEST_F(Chat, FillsItsListAndFollowsItsEnd) {
    makeScreen();
    const struct {
        float screen, list;
        int rowsWithViews;
    } phones[] = {{1334, 1052, 20}, {1624, 1342, 20}, {1334, 296, 8}};
    for (std::size_t round = 0; round < 40 && !HasFailure(); ++round) {
        const auto& phone = phones[round % std::size(phones)];
        engine::World::instance().setCanvasSize({750, phone.screen});
        open(phone.list, phone.rowsWithViews);
        if (round % 3) {
            std::vector<ny_Scrollview::ItemPtr> stored;
            for (int i = random(1, 60); i > 0; --i) stored.push_back(line());
            list->SetDatas(stored, 1);
        } else {
            list->AddData(line());
        }
        for (int i = 0; i < 30 && !HasFailure(); ++i) {
            SCOPED_TRACE("round " + std::to_string(round) + ", " + std::to_string(i));
            for (int swipes = random(0, 3); swipes > 0; --swipes) swipe();
            // Lets the swipes run out, so that receive compares places in a list at rest.
            watch(100);
            receive(random(0, 4) == 0);
        }
    }
}

/// Three children of 200 in a row with gaps of 20, in a window of 600.
class Centring : public Lists {
  protected:
    Centring() {
        viewport->setSize({600, 200});
        cell->destroy();
        for (const char* name : {"a", "b", "c"}) add(name, content.get(), {200, 200});
        rect.content = content;
        rect.horizontal = true;
        rect.vertical = false;
    }
    // The frame between press and drag is as long as the drag should seem: .1 makes a quick one, 1
    // a slow one. The 7 across must not move a horizontal list.
    void drag(float way, float seconds) {
        toucher.event_down.raise({0, 0});
        frames(1, seconds);
        toucher.event_mBegin.raise({0, 0});
        toucher.event_move.raise({way, 7});
        toucher.event_up.raise({way, 0});
    }

    engine::ScrollRect& rect = viewport->add<engine::ScrollRect>();
    ny_toucher& toucher = ny_toucher::of(*viewport);
};

TEST_F(Centring, TheChildNearestToTheMiddleGlidesThere) {
    content->add<engine::LayoutGroup>(engine::LayoutGroup::Rules{.gapX = 20});
    const ScrollRectCenter center(*viewport);
    // Where the content has to stand to centre each child: 300 - 100 = 200 for the first, then 220
    // less each time, a child and a gap.
    EXPECT_EQ(center.childrenPos(), (std::vector<float>{200, -20, -240}));

    content->setLocalPosition({0, 0});
    // 90 is the middle between 200 and -20.
    drag(90, .1f);
    EXPECT_EQ(center.CurCenterChildItem()->name(), "a") << "exactly between two the first one wins";
    frames(100);
    EXPECT_NEAR(content->localPosition().x, 200, .02f);
    EXPECT_EQ(content->localPosition().y, 0);

    toucher.event_mBegin.raise({0, 0});
    EXPECT_EQ(center.CurCenterChildItem(), nullptr);
}

TEST_F(Centring, ASlowDragSnapsToTheNearestChild) {
    float x = 0;
    for (const auto& child : content->children()) child->setLocalPosition({x += 220, 0});
    CenterOnChild::Register(rect);
    frames(60);
    const float last = content->localPosition().x;
    // 100 is less than 110, half the way to the next child, and yet the slow drag goes on to that
    // neighbour.
    drag(-100, 1);
    frames(60);
    EXPECT_EQ(content->localPosition().x, last - 220) << "the neighbour, although the first is a little nearer";

    CenterOnChild::Cancel(rect);
    // After Cancel the same drag must change nothing, so the place from before still holds.
    drag(-100, 1);
    frames(60);
    EXPECT_EQ(content->localPosition().x, last - 220);
}

TEST_F(Centring, AScrollViewRemembersThatItWasDragged) {
    const ScrollView& view = viewport->add<ScrollView>();
    toucher.event_down.raise({});
    EXPECT_FALSE(view.SliderEnd);
    drag(10, .1f);
    EXPECT_TRUE(view.SliderEnd);
}

TEST_F(Centring, ASwipeMovesOnByOnePage) {
    float x = -220;
    for (const auto& child : content->children()) child->setLocalPosition({x += 220, 0});
    std::vector<int> pages;
    ScrollPage::Register(rect, [&](int page) { pages.push_back(page); });
    const auto swipe = [&](float way) {
        // The press is set by hand because only the release is raised, and the way is measured
        // between the two.
        toucher.pressPos = {300, 0};
        toucher.event_up.raise({300 + way, 0});
        frames(60);
    };
    // The border lies between 49 and 51: -49 changes nothing and -51 leads to page 1. A swipe of
    // -300 goes on by just one page, to 2, the next finds no further page and reports nothing, and
    // 60 leads back to 1.
    for (const float way : {-49.f, -51.f, -300.f, -300.f, 60.f}) swipe(way);
    EXPECT_EQ(pages, (std::vector<int>{1, 2, 1}));
    EXPECT_EQ(content->localPosition().x, -220);
}

}  // namespace
