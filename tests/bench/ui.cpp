/*
 * Measures what it costs to scroll three lists and to open two screens, with time driven by hand
 * through World::step. Each benchmark resets the world, makes a new ny_update and builds its nodes
 * before it enters the timed loop. The scrolling ones share drag, which also reports allocations,
 * counted by the replaced global operator new. The ones that need a real screen get it from
 * loadScreen, which steps the world until the bundle has delivered it.
 */
#include <benchmark/benchmark.h>

#include <algorithm>
#include <cstdlib>
#include <fstream>
#include <new>

#include "account/user_part.h"
#include "core/content/data_manager.h"
#include "core/hub/frame_hub.h"
#include "core/resources/asset_bundle_download.h"
#include "core/resources/resource_manager.h"
#include "engine/base/clock.h"
#include "engine/elements/image.h"
#include "engine/elements/text.h"
#include "engine/files/preferences.h"
#include "engine/scene/world.h"
#include "lobby/ladder/ladder.h"
#include "lobby/ladder/ranking_item.h"
#include "tests/support/frames.h"
#include "tests/support/temp_folder.h"
#include "ui/lists/ny_scrollview.h"
#include "ui/lists/scroll_view_dynamic.h"
#include "ui/panels/ui_manager.h"

namespace {

// Counts for the whole program and is not lowered by a delete, so a measurement is the difference
// of two readings.
long allocations = 0;

}  // namespace

// Not inlined, or the compiler takes them for a mistake.
[[gnu::noinline]] void* operator new(std::size_t size) {
    // The standard operator new[] calls this one, so arrays are counted too.
    ++allocations;
    if (void* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}
// The memory comes from malloc, so it must go back through free: new and delete have to be
// replaced together.
[[gnu::noinline]] void operator delete(void* memory) noexcept {
    std::free(memory);
}
[[gnu::noinline]] void operator delete(void* memory, std::size_t) noexcept {
    std::free(memory);
}

namespace {

using engine::Node;
using engine::Ref;

Ref<Node> add(const char* name, Node* parent, engine::Vec2 size) {
    const Ref<Node> node = Node::make(name);
    node->setParent(parent ? parent : &engine::World::instance().sceneRoot());
    node->setSize(size);
    return node;
}

struct Cell final : BaseItem {
    void Awake() override {}
};

struct Row final : ny_ScrollviewItem {
    void RefreshData(Node& view) override {
        // Rows of unequal height, so that a row's place doesn't follow from its index by one
        // multiplication: Index 0 to 4 give 60, 80, 100, 120 and 140, and Index 5 is 60 again.
        view.setSize({700, 60.f + static_cast<float>(Index % 5) * 20});
        RefreshFinish();
    }
};

/// A finger that goes up and down for ever: a step and a frame each time.
void drag(benchmark::State& state, Node& viewport, float step) {
    // The finger goes down once and is not lifted, so each caller needs a list of its own.
    ny_toucher& finger = ny_toucher::of(viewport);
    finger.event_down.raise({});
    finger.event_mBegin.raise({});
    int frame = 0;
    const auto move = [&] {
        // Frames 1 to 199 move by step, 200 to 399 by -step, 400 to 599 by step again. With a step
        // of 15 that is about 3000 units each way.
        finger.event_move.raise({0, ++frame / 200 % 2 ? -step : step});
        engine::World::instance().step(1 / 60.f);
    };
    // Two rounds up and down before the count begins, so that what is allocated once on the first
    // passes stays out of the result.
    for (int i = 0; i < 800; ++i) move();
    const long before = allocations;
    for (auto _ : state) move();
    // kAvgIterations divides by the number of iterations: 500 allocations in 1000 frames show as
    // 0.5.
    state.counters["allocations"] =
        benchmark::Counter(static_cast<double>(allocations - before), benchmark::Counter::kAvgIterations);
}

/// The rows that pass by are bound and set free on the way.
void scrollCells(benchmark::State& state) {
    engine::World::reset();
    nyFramework::ny_update::make();
    const Ref<Node> viewport = add("viewport", nullptr, {750, 1200}), content = add("content", viewport.get(), {}),
                    cell = add("cell", content.get(), {740, 100});
    ScrollView_Dynamic list(*content, *cell, {.spacing = {}});
    std::vector<ScrollView_Dynamic::ItemPtr> items;
    for (int i = 0; i < state.range(0); ++i) items.push_back(std::make_shared<Cell>());
    list.AddList(items, false);
    drag(state, *viewport, 15);
}
// Times that lie far apart for 50 and 10,000 items mean that a frame's cost grows with the list
// and not just with what is in view.
BENCHMARK(scrollCells)->Arg(50)->Arg(10'000);

void scrollRows(benchmark::State& state) {
    engine::World::reset();
    nyFramework::ny_update::make();
    const Ref<Node> viewport = add("viewport", nullptr, {750, 1200}), row = add("row", viewport.get(), {700, 100});
    ny_Scrollview list(*viewport, {.init_count = 20});
    list.AddItem(*row);
    std::vector<ny_Scrollview::ItemPtr> items;
    for (int i = 0; i < state.range(0); ++i) items.push_back(std::make_shared<Row>());
    list.SetDatas(items, 0);
    drag(state, *viewport, 15);
}
BENCHMARK(scrollRows)->Arg(50)->Arg(10'000);

/// A panel with 200 labels and 200 pictures; its first frame is included, without the drawing.
struct Large final : HotFixProject::Controller::BasePanelCtrl {
    static constexpr const char* ClassName = "Large";
    void Init() override {}
};

void openLoadedPanel(benchmark::State& state) {
    engine::World::reset();
    nyFramework::ny_update::make();
    Large panel;
    const Ref<Node> view = add("view", nullptr, {750, 1334});
    for (int i = 0; i < 200; ++i) {
        add("picture", view.get(), {50, 50})->add<engine::Image>();
        add("label", view.get(), {50, 50})->add<engine::Text>().setText("words of the panel");
    }
    // Done once outside the loop, so loading isn't measured. Each round closes before it opens, or
    // the second round would open a panel that is already open.
    panel.OnLoadDown(*view);
    for (auto _ : state) {
        panel.Close();
        panel.Open();
        engine::World::instance().step(1 / 60.f);
    }
}
BENCHMARK(openLoadedPanel);

/// A screen from its bundle, with the game's own tables of items and tiers.
Ref<Node> loadScreen(const char* bundle, const char* name) {
    // Made by the first call and kept until the program ends, so all screens share one folder.
    static const TempFolder folder("screens");
    engine::Preferences::open(folder.path);
    for (const char* table : {"00_All", "01_Prop", "02_1_SegmentRewrad", "02_Segment"}) {
        const std::string text = std::string(table) + ".txt";
        std::ifstream file(BUNDLES "/host/Config/" + text);
        // A file that can't be opened gives an empty text here and no error.
        DataManager::save_file(text, "1", {std::istreambuf_iterator<char>(file), {}});
        DataManager::load_file(text);
    }
    UserPart::userinfo = std::make_shared<Common::UserInfo>();

    // The path is set and the manager stands in the world before the manifest is read and LoadUI
    // is called.
    Manager::AssetBundleDownloadInfo::AB_PATH = BUNDLES "/ANDROID/ab/";
    add("managers", nullptr, {})->add<Manager::ResourceManager>();
    Manager::ResourceManager::InitABManifestData();
    Ref<Node> screen;
    // The callback may come some frames later, so the world is stepped until screen is filled. If
    // that fails, the throw keeps an empty screen from being measured.
    Manager::ResourceManager::LoadUI(bundle, name, [&](const Ref<Node>& loaded) { screen = loaded; });
    if (!stepUntil([&] { return static_cast<bool>(screen); })) throw std::runtime_error(std::string(name) + " fails");
    return screen;
}

/// Opens the ladder with all its tiers; "longest" is the frame that holds the player up most, in milliseconds.
void openLadder(benchmark::State& state) {
    engine::World::reset();
    nyFramework::ny_update::make();
    const Ref<Node> screen = loadScreen("ui/segment.ab", "SegmentPanel");
    // Comes after loadScreen, which has loaded the tables by then.
    SegmentPart::ins().InitSegmentInfo();
    // The maximum over all iterations, not an average: one frame of 30 ms among a thousand short
    // ones shows as 30.
    double longest = 0;
    const auto timed = [&longest](const auto& frame) {
        const double begun = engine::monotonicSeconds();
        frame();
        longest = std::max(longest, engine::monotonicSeconds() - begun);
    };
    for (auto _ : state) {
        // Each round works on a copy, so the loaded screen stays as it was for the next one.
        const Ref<Node> view = screen->clone();
        view->setParent(&engine::World::instance().sceneRoot());
        std::unique_ptr<Ladder> ladder;
        timed([&] { ladder = std::make_unique<Ladder>(*view, [](const SegmentPart::Tier&) {}); });
        // Forty frames are two thirds of a second, so work that is put off to later frames is
        // caught too.
        for (int i = 0; i < 40; ++i) timed([] { engine::World::instance().step(1 / 60.f); });
        // The ladder was built on view and so goes first. This clearing up isn't part of longest,
        // but it is part of the benchmark's own time.
        ladder.reset();
        view->destroy();
        engine::World::instance().step(0);
    }
    state.counters["longest"] = longest * 1000;
}
BENCHMARK(openLadder)->Unit(benchmark::kMillisecond);

/// A leaderboard with its players; their pictures can't be had here.
void scrollBoard(benchmark::State& state) {
    engine::World::reset();
    nyFramework::ny_update::make();
    const Ref<Node> screen = loadScreen("ui/rankinglist.ab", "RankingListPanel");
    screen->setParent(&engine::World::instance().sceneRoot());
    Node& viewport = screen->at("ScrollView");
    ny_Scrollview list(viewport, {.spacing = 15, .top = 30, .bottom = 60});
    list.AddItem(viewport.at("item"));
    std::vector<ny_Scrollview::ItemPtr> items;
    for (int i = 0; i < state.range(0); ++i) {
        Common::UserBasicInfo player;
        player.set_nick_name("Player" + std::to_string(i));
        // Holds a copy of player, since the loop's own one is gone when a row asks for it. The
        // answer comes within the call, without a server.
        const auto card = [player](const RankRow::ShowCard& show) { show(player); };
        items.push_back(std::make_shared<RankingItem>(Rank::Exp, RankRow{i, 1000 - i, card}));
    }
    list.SetDatas(std::move(items), 0);
    drag(state, viewport, 15);
}
BENCHMARK(scrollBoard)->Arg(100);

}  // namespace

// Stands outside the namespace because it defines the program's main.
BENCHMARK_MAIN();
