/*
 * Drives the scene tree through hooks, frames, layouts and scene changes and compares what was
 * heard or measured with exact values. Nodes hang below the one World, and components log their
 * hooks into the fixture's list. Showing, hiding and layouts take effect at once, while
 * World::step starts and updates components, runs posted work and frees destroyed nodes at its
 * end. Because the World is shared, the fixture resets it after each test.
 */
#include "engine/scene/node.h"

#include <gtest/gtest.h>

#include "engine/scene/layout.h"
#include "engine/scene/world.h"
#include "tests/support/allocations.h"

namespace engine {
namespace {

class Scene : public testing::Test {
  protected:
    // Runs before the members go, so hooks set off by the reset can still write to heard.
    ~Scene() override { World::reset(); }
    Node& add(const std::string& name, Node* parent = nullptr) {
        const Ref<Node> node = Node::make(name);
        node->setParent(parent ? parent : &World::instance().sceneRoot());
        // Stays good without the local handle because the tree holds the node; whoever looks after
        // the node's end needs a Ref.
        return *node;
    }
    std::vector<std::string> heard;
};

// Logs each hook as "name hook" into a list that must outlive it. Updates are not logged; they run
// onUpdate if it is set.
class Witness : public Component {
  public:
    Witness(std::vector<std::string>& heard, std::string name) : heard_(heard), name_(std::move(name)) {}
    std::function<void()> onUpdate;

  private:
    void created() override { say("created"); }
    void enabled() override { say("enabled"); }
    void start() override { say("start"); }
    void update(float) override {
        if (onUpdate) onUpdate();
    }
    void disabled() override { say("disabled"); }
    void destroyed() override { say("destroyed"); }
    void say(const char* what) { heard_.push_back(name_ + " " + what); }

    std::vector<std::string>& heard_;
    std::string name_;
};

using Heard = std::vector<std::string>;

TEST_F(Scene, HooksFollowTheVisibilityInTheTree) {
    Node& parent = add("parent");
    parent.setActive(false);
    Node& child = add("child", &parent);
    child.add<Witness>(heard, "c");
    EXPECT_EQ(heard, Heard{}) << "nothing wakes while hidden";
    parent.setActive(true);
    EXPECT_EQ(heard, (Heard{"c created", "c enabled"}));
    // The first step brings start. Hiding and showing afterwards repeats only disabled and
    // enabled, since created and start come once in a component's life.
    World::instance().step(.1f);
    parent.setActive(false);
    parent.setActive(true);
    parent.destroy();
    EXPECT_EQ(heard,
              (Heard{"c created", "c enabled", "c start", "c disabled", "c enabled", "c disabled", "c destroyed"}));
}

TEST_F(Scene, AHookMayChangeWhatIsShown) {
    struct Hides : Component {
        // Runs while the subtree is still waking: shy was added before later, so later still waits
        // for its turn and has to be skipped.
        void enabled() override { node().parent()->setActive(false); }
    };
    Node& parent = add("parent");
    parent.setActive(false);
    add("shy", &parent).add<Hides>();
    add("later", &parent).add<Witness>(heard, "later");
    parent.setActive(true);
    EXPECT_FALSE(parent.shown());
    EXPECT_EQ(heard, Heard{}) << "hidden again before its turn came";
}

TEST_F(Scene, AHookFindsEverythingBelowItShownAlready) {
    struct Furnishes : Component {
        std::function<void(Node&)> act;
        void enabled() override { act(node()); }
    };
    Node& parent = add("parent");
    parent.setActive(false);
    add("child", &parent);
    // Setting act after add works only because the parent is hidden. On a shown node enabled would
    // run inside add and call an empty function, which throws.
    parent.add<Furnishes>().act = [this](Node& node) {
        // The whole subtree counts as shown before the first hook runs, so the component added
        // here wakes inside add, ahead of "added".
        EXPECT_TRUE(node.at("child").shown());
        node.at("child").add<Witness>(heard, "new");
        heard.push_back("added");
    };
    parent.setActive(true);
    EXPECT_EQ(heard, (Heard{"new created", "new enabled", "added"}));
}

TEST_F(Scene, AComponentAddedToAShownNodeWakesAtOnceAndStartsBeforeItsFirstUpdate) {
    Node& node = add("node");
    node.add<Witness>(heard, "first").onUpdate = [&] {
        if (node.components().size() > 1) return;
        node.add<Witness>(heard, "second").onUpdate = [this] { heard.push_back("second update"); };
        heard.push_back("added");
    };
    World::instance().step(.1f);
    // The second one is awake but not started: a component added during a frame gets start and
    // update in the next one.
    EXPECT_EQ(heard,
              (Heard{"first created", "first enabled", "first start", "second created", "second enabled", "added"}));
    heard.clear();
    World::instance().step(.1f);
    EXPECT_EQ(heard, (Heard{"second start", "second update"}));
    heard.clear();
    node.components().back()->setOn(false);
    World::instance().step(.1f);
    EXPECT_EQ(heard, Heard{"second disabled"});
}

TEST_F(Scene, AComponentCanBeSwitchedBeforeItHasANode) {
    auto component = std::make_unique<Witness>(heard, "c");
    // Without a node the switch only changes the state and no hook runs; joining a shown node then
    // wakes it once.
    component->setOn(false);
    component->setOn(true);
    add("node").addComponent(std::move(component));
    EXPECT_EQ(heard, (Heard{"c created", "c enabled"}));
}

TEST_F(Scene, ANodeMayDieInItsOwnEvent) {
    Node& node = add("node");
    const Ref<Node> handle = node;
    node.add<Witness>(heard, "n").onUpdate = [&node] {
        node.destroy();
        // The second call finds the node dying already and does nothing.
        node.destroy();
        EXPECT_EQ(node.name(), "node") << "the memory stays until the frame ends";
    };
    World::instance().step(.1f);
    EXPECT_FALSE(handle);
    EXPECT_THROW(handle->name(), GoneError);
}

TEST_F(Scene, WhatDiesWithTheDeadMayEndMoreNodes) {
    // A listener often holds the last handle of an object that owns nodes of its own.
    struct Owner {
        Ref<Node> node;
        // Needs a live node: -> throws on a gone one, and a throw that leaves a destructor ends
        // the program.
        ~Owner() { node->destroy(); }
    };
    std::vector<Ref<Node>> owned;
    for (int i = 0; i < 20; ++i) {
        owned.push_back(add("owned"));
        // The function does nothing but hold the owner. When the dead node is freed the owner goes
        // with it and destroys another node in the middle of the clearing. The shared_ptr matters
        // because std::function may copy its target, and each copy of a bare Owner would end the
        // node when it died.
        add("node").add<Witness>(heard, "n").onUpdate = [owner = std::shared_ptr<Owner>(new Owner{owned.back()})] {};
    }
    // Comes to an end only because findByName passes over destroyed nodes, though their memory is
    // still there.
    for (Node* node; (node = World::instance().findByName("node"));) node->destroy();
    World::instance().step(.1f);
    for (const Ref<Node>& node : owned) EXPECT_FALSE(node);
}

TEST_F(Scene, AHookMayEndWhatTheOthersBelongTo) {
    Node& first = add("first");
    Node& second = add("second");
    // The two end each other: this destroys second, whose hook asks for first again, which is
    // dying already, so the circle stops.
    first.onDestroy([&] { second.destroy(); });
    second.onDestroy([&] {
        heard.push_back("second");
        first.destroy();
    });
    // A hook that throws must neither keep the next one from running nor reach the caller of
    // destroy.
    second.onDestroy([] { throw std::runtime_error("a mistake"); });
    second.onDestroy([&] { heard.push_back("after the mistake"); });
    // Unlike the waking hooks, destroy hooks also run on a hidden node.
    first.setActive(false);
    first.destroy();
    EXPECT_EQ(heard, (Heard{"second", "after the mistake"}));
}

TEST_F(Scene, AllDestroyHooksRunOnceInTheOrderAdded) {
    Node& node = add("node");
    Node& child = add("child", &node);
    Node::HookId last = 0;
    child.onDestroy([&] {
        heard.push_back("first");
        // Comes too late: destroy has begun, so "third" is still heard. The child's hooks run
        // before its parent's, which is why this one is first.
        node.removeOnDestroy(last);
    });
    node.onDestroy([&] { heard.push_back("second"); });
    const Node::HookId dropped = node.onDestroy([&] { heard.push_back("dropped"); });
    node.removeOnDestroy(dropped);
    last = node.onDestroy([&] { heard.push_back("third"); });
    node.destroy();
    EXPECT_EQ(heard, (Heard{"first", "second", "third"}));
}

TEST_F(Scene, RectanglesFollowTheirParents) {
    Node& parent = add("parent");
    parent.setSize({200, 100});
    Node& child = add("child", &parent);
    child.setFrame(
        {.anchorMin = {0, .5f}, .anchorMax = {1, .5f}, .pivot = {0, 1}, .offset = {10, 5}, .sizeDelta = {-20, 30}});
    // The anchors span the parent's full width, so 200 - 20 = 180; they span no height, so 30 is
    // all there is.
    EXPECT_EQ(child.size(), (Vec2{180, 30}));
    // Measured from the parent's middle. The pivot's place between the anchors is the left edge,
    // -100 + 10 = -90, at half height, 0 + 5 = 5.
    EXPECT_EQ(child.localPosition(), (Vec2{-90, 5}));

    parent.setSize({300, 100});
    EXPECT_EQ(child.size(), (Vec2{280, 30})) << "offset and size delta stay";
    child.setLocalPosition({0, 0});
    EXPECT_EQ(child.localPosition(), (Vec2{0, 0}));
    child.setSize({50, 50});
    EXPECT_EQ(child.size(), (Vec2{50, 50}));
    // setSize leaves the anchors alone and solves for the delta: 50 - 300 = -250 across, 50 - 0 =
    // 50 upwards.
    EXPECT_EQ(child.frame().sizeDelta, (Vec2{-250, 50}));
}

TEST_F(Scene, AScreenHasItsFinalSizeBeforeItHangsAnywhere) {
    const Ref<Node> screen = Node::make("screen"), bar = Node::make("bar");
    screen->setFrame({.anchorMin = {0, 0}, .anchorMax = {1, 1}});
    bar->setFrame({.anchorMin = {0, 1}, .anchorMax = {1, 1}, .sizeDelta = {-50, 80}});
    bar->setParent(screen.get());
    const auto check = [&](const char* when) {
        // 700 is 750 - 50 and 667 is half of 1334: a loose node that stretches is measured against
        // 750 x 1334, as it is in the scene.
        EXPECT_EQ(bar->size(), (Vec2{700, 80})) << when;
        EXPECT_EQ(bar->localPosition(), (Vec2{0, 667})) << when;
    };
    check("loose");
    screen->setParent(&World::instance().sceneRoot());
    check("in the scene");
}

TEST_F(Scene, TurnedAndMirroredNodesKeepTheirPlaceWhenTheyMoveHouse) {
    Node& parent = add("parent");
    parent.setOffset({100, 0});
    parent.setTurn(90);
    parent.setScale(Vec2{-2, 2});
    Node& child = add("child", &parent);
    child.setOffset({10, 0});
    // Scale comes first, then turn, then offset: (10, 0) becomes (-20, 0), turned by 90 degrees
    // (0, -20), and moved (100, -20).
    const Vec2 world = child.worldPosition();
    EXPECT_NEAR(world.x, 100, 1e-3);
    EXPECT_NEAR(world.y, -20, 1e-3);
    child.setTurn(-2003);
    const Vec2 corner = child.toWorld({30, 40});
    for (Node* house : {&World::instance().sceneRoot(), &parent, &add("other")}) {
        // With true the child's own values are worked out anew so that it stays put in the world.
        // The corner is checked too because the position alone would not show a wrong turn or
        // scale.
        child.setParent(house, true);
        EXPECT_NEAR((child.worldPosition() - world).length(), 0, 1e-3) << house->name();
        EXPECT_NEAR((child.toWorld({30, 40}) - corner).length(), 0, 1e-2) << house->name();
    }
    // The old and the new parent are both unturned here, so the angle needs no change. -2003 looks
    // the same as 157 but has to come back as written.
    child.setTurn(-2003);
    child.setParent(&World::instance().sceneRoot(), true);
    EXPECT_EQ(child.turn(), -2003) << "full turns are no reason to write another angle";
    parent.setScale(0);
    EXPECT_EQ(parent.toLocal({5, 5}), (Vec2{0, 0})) << "a flattened node has no way back";
}

TEST_F(Scene, SiblingsKeepTheirOrder) {
    Node& parent = add("parent");
    for (const char* name : {"a", "b", "c", "b"}) add(name, &parent);
    const auto order = [&] {
        std::string names;
        for (const auto& child : parent.children()) names += child->name();
        return names;
    };
    Node& firstB = parent.at("b");
    struct Move {
        std::size_t index;
        const char* order;
    };
    // The index counts among the siblings without the node itself, and one past the end means
    // last: 0 turns "abcb" into "bacb", 99 into "acbb". The last move puts firstB ahead of the
    // other b again, which the search below relies on.
    for (const Move& move : {Move{0, "bacb"}, {99, "acbb"}, {1, "abcb"}, {2, "acbb"}}) {
        firstB.setSiblingIndex(move.index);
        EXPECT_EQ(order(), move.order);
    }
    firstB.setActive(false);
    add("inner", &firstB);
    EXPECT_NE(parent.find("b/inner"), nullptr) << "the first of that name, hidden or not";
    EXPECT_EQ(parent.find("b/nothing"), nullptr);
    EXPECT_THROW(parent.at("b/nothing"), std::out_of_range);
    firstB.setParent(&parent);
    EXPECT_EQ(parent.children().back().get(), &firstB) << "appended, also to its own parent";
    EXPECT_THROW(parent.setParent(&firstB), std::logic_error) << "no node hangs below itself";
}

TEST_F(Scene, ACopyHasItsOwnIdentityAndNoHooks) {
    Node& node = add("node");
    add("child", &node).setActive(false);
    node.onDestroy([&] { heard.push_back("hook"); });
    const Ref<Node> copy = node.clone();
    EXPECT_NE(copy->identity().value(), node.identity().value());
    EXPECT_EQ(copy->parent(), nullptr);
    EXPECT_FALSE(copy->at("child").active());
    // A copied hook would be heard here; the original's own runs only when the fixture resets the
    // World.
    copy->destroy();
    EXPECT_EQ(heard, Heard{});
}

TEST_F(Scene, LayoutsAreRightAsSoonAsSomebodyAsks) {
    Node& outer = add("outer");
    outer.add<LayoutGroup>(
        LayoutGroup::Rules{.kind = LayoutGroup::Kind::Column, .gapY = 10, .fitX = true, .fitY = true});
    for (int i = 0; i < 2; ++i) {
        Node& row = add("row" + std::to_string(i), &outer);
        row.add<LayoutGroup>(LayoutGroup::Rules{.gapX = 5, .left = 1, .right = 1, .fitX = true, .fitY = true});
        for (int j = 0; j < 3; ++j) add("cell", &row).setSize({20, 30});
    }
    // A row is 3 * 20 + 2 * 5 + 1 + 1 = 72 wide, and two rows of 30 with a gap of 10 are 70 high.
    // No step runs in this test, so asking for the size must bring the layout up to date.
    EXPECT_EQ(outer.size(), (Vec2{72, 70}));
    outer.at("row0/cell").setActive(false);
    // A hidden cell takes its gap along: 2 * 20 + 5 + 2 = 47.
    EXPECT_EQ(outer.at("row0").size(), (Vec2{47, 30}));
    // The second row's middle lies 30 + 10 + 15 = 55 below the top, which is 35 above the middle
    // of outer.
    EXPECT_EQ(outer.at("row1").localPosition(), (Vec2{36 - 36, -55 + 35})) << "half of 72 wide, second line";
    outer.at("row0").setActive(false);
    EXPECT_EQ(outer.size(), (Vec2{72, 30}));
    outer.removeComponent(outer.need<LayoutGroup>());
    outer.at("row1/cell").setActive(false);
    EXPECT_EQ(outer.at("row1").size(), (Vec2{47, 30})) << "the others go on without it";
}

TEST_F(Scene, ANewSceneIsBuiltAfterTheOldOneIsGoneAndReportedLast) {
    World& world = World::instance();
    const auto maker = [this](std::string name) {
        return [this, name](Node& root) {
            const Ref<Node> node = Node::make(name);
            // The node is still loose, so this wakes only when setParent hangs it into the scene.
            node->add<Witness>(heard, name);
            node->setParent(&root);
        };
    };
    world.addScene("a", maker("a"));
    world.addScene("b", maker("b"));
    world.onSceneChanged([this](const std::string& name) { heard.push_back("changed " + name); });
    EXPECT_FALSE(world.openScene("nowhere"));
    world.openScene("a");
    // Takes the first a out of the scene. The next line builds a second one, and that is the only
    // one which opening b ends.
    world.keepAlive(*world.findByName("a"));
    world.openScene("a");
    heard.clear();
    world.openScene("b");
    EXPECT_EQ(heard, (Heard{"a disabled", "a destroyed", "b created", "b enabled", "changed b"}));
    EXPECT_NE(world.survivors().find("a"), nullptr);

    const auto beside = world.loadBeside("a");
    EXPECT_FLOAT_EQ(beside->progress(), .9f);
    // Nothing is built before activate, and findByName does not look among the survivors, where
    // another a still lives.
    EXPECT_EQ(world.findByName("a"), nullptr) << "it waits";
    beside->activate();
    EXPECT_FLOAT_EQ(beside->progress(), 1);
    EXPECT_EQ(heard.back(), "changed a");
    EXPECT_EQ(world.activeScene(), "a");
    EXPECT_EQ(world.findByName("a")->parent(), &world.sceneRoot());
    EXPECT_TRUE(world.findByName("b")) << "the other one is still there";
    world.openScene("b");
    EXPECT_EQ(world.activeScene(), "b");
    // Opening a scene also ends the one that was loaded beside it.
    EXPECT_EQ(world.findByName("a"), nullptr);
}

TEST_F(Scene, NoFramesRunWhilePaused) {
    World& world = World::instance();
    int done = 0;
    world.onPause([&](bool paused) { heard.push_back(paused ? "paused" : "resumed"); });
    world.setPaused(true);
    // Setting the state it already has is not reported, hence a single "paused".
    world.setPaused(true);
    // Work posted during the pause is kept and runs in the first step after it.
    world.post([&] { ++done; });
    world.step(.1f);
    EXPECT_EQ(done, 0);
    world.setPaused(false);
    world.step(.1f);
    EXPECT_EQ(done, 1);
    EXPECT_EQ(heard, (Heard{"paused", "resumed"}));
}

TEST_F(Scene, AQuietFrameAsksForNoMemory) {
    for (int i = 0; i < 20; ++i) {
        Node& row = add("row");
        row.add<LayoutGroup>(LayoutGroup::Rules{.fitX = true});
        add("cell", &row).add<Witness>(heard, "w");
    }
    World& world = World::instance();
    // The first frames may ask for memory, as the starts write to heard; from then on these
    // components log nothing.
    for (int i = 0; i < 3; ++i) world.step(.1f);
    const Allocations allocations;
    for (int i = 0; i < 10; ++i) world.step(.1f);
    EXPECT_EQ(allocations.count(), 0);
}

TEST_F(Scene, PostedWorkWaitsForTheNextFrame) {
    World& world = World::instance();
    int done = 0;
    world.post([&] {
        ++done;
        // Has to wait for another frame, or work that posts itself again would never let a step
        // end. However long it is, step(5) is one frame.
        world.post([&] { ++done; });
    });
    EXPECT_EQ(done, 0);
    world.step(5);
    EXPECT_EQ(done, 1);
}

}  // namespace
}  // namespace engine
