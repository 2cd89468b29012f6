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

    engine::Ref<Node> viewport, content, cell;
};

struct Cell : BaseItem {
    void Awake() override { wokenAs = Count; }
    void ReceiveEvent(const std::string& event, const engine::Data&) override { heard = event; }
    std::string heard;
    int wokenAs = -1;
};

TEST_F(Lists, AGridPlacesItsCellsAndUsesThemAgain) {
    ScrollView_Multi<Cell> list(*content, cell.get(), true);
    list.setView.ConstrainCout = 3;
    list.setView.spacing = {10, 20};
    list.setView.paddingtop = 5;
    for (int i = 0; i < 4; ++i) list.Add();
    EXPECT_EQ(list.items()[3]->gameObject->localPosition(), (Vec2{50, -175})) << "first of the second row";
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
    for (const Case& wanted : {Case{0, 0, 0, 5, 0}, {0, 0, 3, 3, 2}, {1, 2, 9, 2, 0}, {10, 0, 0, 1, 0}}) {
        ScrollView_Multi<Cell> list(*content, nullptr, false);
        list.Show(wanted.first, wanted.number, wanted.count);
        EXPECT_EQ(list.items().size(), wanted.shown) << wanted.first;
        EXPECT_EQ(list.waiting().size(), wanted.waiting) << wanted.first;
        list.Clear();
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
    EXPECT_EQ(placeOf(2), -300) << "the last one stands at the end, even of a short list";
    for (int i = 3; i < 20; ++i) list.Add();
    EXPECT_EQ(placeOf(5), 450);
    EXPECT_EQ(placeOf(18), 1400);
    EXPECT_EQ(placeOf(0), 0);
}

TEST_F(Lists, ACellsEventMayEndItsList) {
    auto list = std::make_unique<ScrollView_Multi<Cell>>(*content, cell.get(), true);
    std::string heard;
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
    for (const Step step : {Step{0, 300, 200}, Step{0, -100, -60}, Step{350, 100, 410}, Step{-380, -200, -392}}) {
        drag.setPlace(step.from);
        drag.step({0, step.delta});
        EXPECT_FLOAT_EQ(drag.place(), step.to) << step.from << " by " << step.delta;
    }

    drag.begin();
    drag.setPlace(-90);
    drag.release();
    frames(1);
    EXPECT_FLOAT_EQ(drag.place(), -40) << "3000 units a second";
    frames(3);
    EXPECT_EQ(drag.place(), 0);

    drag.step({0, 100});
    drag.release();
    frames(1);
    EXPECT_FLOAT_EQ(drag.place(), 200) << "inertia begins with the last step";
    frames(200);
    EXPECT_EQ(drag.place(), 400);
}

TEST_F(Lists, AFlingGoesEquallyFarHoweverOftenTheFingerIsSeen) {
    engine::World::instance().setCanvasSize({750, 1334});
    viewport->add<engine::Canvas>();
    ScrollView_Multi<Cell> list(*content, cell.get(), true);
    for (int i = 0; i < 100; ++i) list.Add();
    frames(1);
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
        moveOn(looksPerFrame / 4);
        finger.release(at);
        const float left = list.drag()->place();
        frames(120);
        return list.drag()->place() - left;
    };
    const float once = fling(1);
    EXPECT_NEAR(once, 610, 5) << "a second, slower and slower";
    EXPECT_NEAR(fling(4), once, 1);
    EXPECT_NEAR(fling(16), once, 1);
}

TEST_F(Lists, ALongListBindsOnlyTheRowsInSight) {
    SetView view;
    view.ConstrainCout = 2;
    view.ShowNumber = 4;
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
    EXPECT_EQ(bound(), std::pair(0, 11));
    list.drag().setPlace(500);
    EXPECT_EQ(bound(), std::pair(6, 21));
    list.drag().setPlace(-150);
    EXPECT_EQ(bound(), std::pair(6, 21)) << "pulled past the start nothing changes";

    std::string pulled;
    list.PullDownAction = [&](bool farEnd) { pulled += farEnd ? "end " : "start "; };
    const float end = list.GetDistance();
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
    EXPECT_EQ(content->children()[1]->localPosition(), (Vec2{0, -460}));
    EXPECT_EQ(content->size().y, 1030);
}

TEST_F(Lists, AMovedRectangleStaysWithinItsLimits) {
    content->setSize({400, 1000});
    ScrollView_General<Cell> list(*content, cell.get(), content.get());
    list.SetResetRect(true);
    EXPECT_EQ(content->offset().y, 200);
    list.SetRect(-900);
    EXPECT_EQ(content->offset().y, -200);
}

/// A row that reports when it is told to.
struct Row : ny_ScrollviewItem {
    explicit Row(int rowHeight, bool late = false) : height(static_cast<float>(rowHeight)), waits(late) {}
    void RefreshData(Node& view) override {
        view.setSize({400, height});
        if (!waits) RefreshFinish();
    }
    float height;
    bool waits;
};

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
        EXPECT_EQ(rows[1]->gameObject->localPosition().y, -140);
        EXPECT_EQ(rows[2]->gameObject->localPosition().y, -220);
    }
}

TEST_F(Rows, ThatReportAfterTheyLostTheirViewHaveToReportAgain) {
    const auto list = make();
    std::vector<ny_Scrollview::ItemPtr> rows;
    for (int i = 0; i < 40; ++i) rows.push_back(std::make_shared<Row>(100, i == 2));
    list->SetDatas(rows, 0);
    list->SetValue(1);
    rows[2]->RefreshFinish();
    list->SetValue(0);
    const auto isPlaced = [&](std::size_t row) { return rows[row]->gameObject->localPosition().x == 0; };
    EXPECT_FALSE(isPlaced(2) || isPlaced(3));
    rows[2]->RefreshFinish();
    EXPECT_TRUE(isPlaced(2) && isPlaced(3));
}

TEST_F(Rows, ShowTheWantedPartAndFollowTheEnd) {
    const auto list = make();
    std::vector<ny_Scrollview::ItemPtr> rows;
    for (int i = 0; i < 100; ++i) rows.push_back(std::make_shared<Row>(100));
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

TEST_F(Rows, AreNotShownByAListThatHasLostItsTemplates) {
    const auto list = make();
    const std::vector<ny_Scrollview::ItemPtr> rows{std::make_shared<Row>(100), std::make_shared<Row>(50)};
    list->Clear(true);
    list->SetDatas(rows, 0);
    EXPECT_TRUE(list->shown().empty());
    list->SetItems({cell});
    list->SetDatas(rows, 0);
    EXPECT_EQ(list->shown().size(), 2u);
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
        const int step = startAt0 == (type == Type::TOP) ? 1 : -1;
        const auto list = make({.type = type, .startAt0 = startAt0, .init_count = 12});
        std::vector<ny_Scrollview::ItemPtr> rows;
        for (int i = 0; i < 40; ++i) rows.push_back(std::make_shared<Row>(random(80, 200)));
        list->SetDatas(rows, static_cast<float>(random(0, 4)) / 4);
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
        frames(200);
        const auto edge = [&](const ny_Scrollview::ItemPtr& row, float side) {
            const Node& view = *row->gameObject;
            return view.localPosition().y + side * view.size().y / 2 + list->Content->localPosition().y;
        };
        EXPECT_GE(edge(list->shown().front(), 1), 299.9f) << "the rows fill the whole list, " << round;
        EXPECT_LE(edge(list->shown().back(), -1), -299.9f) << round;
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
    EXPECT_EQ(center.childrenPos(), (std::vector<float>{200, -20, -240}));

    content->setLocalPosition({0, 0});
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
    drag(-100, 1);
    frames(60);
    EXPECT_EQ(content->localPosition().x, last - 220) << "the neighbour, although the first is a little nearer";

    CenterOnChild::Cancel(rect);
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
        toucher.pressPos = {300, 0};
        toucher.event_up.raise({300 + way, 0});
        frames(60);
    };
    for (const float way : {-49.f, -51.f, -300.f, -300.f, 60.f}) swipe(way);
    EXPECT_EQ(pages, (std::vector<int>{1, 2, 1}));
    EXPECT_EQ(content->localPosition().x, -220);
}

}  // namespace
