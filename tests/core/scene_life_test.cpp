/*
 * Exercises what happens to nodes and their components over their life in the World: behaviour
 * events, broadcasts, destroy listeners, a change of parent and the single GameManager. Callbacks
 * append to calls and the tests compare the whole list, so order matters as much as content. The
 * World is shared by the tests, which is why the fixture resets it before and after each one.
 */
#include <gtest/gtest.h>

#include "core/hub/behaviour.h"
#include "core/hub/destroy_listener.h"
#include "core/startup/game_manager.h"
#include "core/tools/util_scene_object.h"
#include "engine/scene/world.h"
#include "tests/support/log_lines.h"

using engine::Node;
using engine::World;
using nyFramework::destroyListener;
using nyFramework::ny_Behaviour;
using Calls = std::vector<std::string>;

namespace {

class SceneLife : public testing::Test {
  protected:
    SceneLife() { World::reset(); }
    ~SceneLife() override {
        // Listeners are kept by type name, not by node, and those set here can capture the fixture
        // or locals of a test, so they must not outlive it.
        ny_Behaviour::RemoveListener("label");
        World::reset();
    }
    Node& add(const std::string& name) {
        Node& node = *Node::make(name);
        node.setParent(&World::instance().sceneRoot());
        return node;
    }
    std::function<void()> note(std::string text) {
        return [this, text] { calls.push_back(text); };
    }

    LogLines log;
    Calls calls;
};

TEST_F(SceneLife, BehavioursTellTheirLife) {
    for (const char* event : {"Awake", "Start", "Enable", "Disable", "Destroy"})
        ny_Behaviour::AddListener("label", event,
                                  [this, event](ny_Behaviour& label) { calls.push_back(event + label.mValue.at(0)); });
    Node& node = add("one");
    node.add<ny_Behaviour>("label", std::vector<std::string>{"1"});
    World::instance().step(0);
    node.setActive(false);
    node.setActive(true);
    node.destroy();
    // Start comes once, after the first Enable. Switching the node off and on repeats just Disable
    // and Enable, and destroying it while active brings one more Disable before Destroy.
    EXPECT_EQ(calls, (Calls{"Awake1", "Enable1", "Start1", "Disable1", "Enable1", "Disable1", "Destroy1"}));
    EXPECT_EQ(log.count("label >> Awake"), 1);
}

TEST_F(SceneLife, BroadcastsReachTheLivingOfTheirTypeInOrder) {
    std::vector<engine::Ref<Node>> nodes;
    for (const char* value : {"1", "2", "3"}) {
        nodes.emplace_back(add(value));
        nodes.back()->add<ny_Behaviour>("label", std::vector<std::string>{value});
    }
    add("other").add<ny_Behaviour>("button", std::vector<std::string>{"button"});
    // A second listener for the same type and event takes the place of the first, so this one must
    // not run.
    ny_Behaviour::AddListener("label", "Update", [](ny_Behaviour&) { FAIL() << "replaced"; });
    ny_Behaviour::AddListener("label", "Update", [&](ny_Behaviour& label) {
        calls.push_back(label.mValue.at(0));
        // The call for "1" destroys the node of "2" before its turn. By the time "3" is reached
        // the Ref is empty, which keeps the node from being destroyed twice.
        if (nodes[1]) nodes[1]->destroy();
    });
    ny_Behaviour::CallEvent("label", "Update");
    ny_Behaviour::CallEvent("label", "Unknown");
    EXPECT_EQ(calls, (Calls{"1", "3"}));
}

TEST_F(SceneLife, DestroyListenersRunOnceInOrder) {
    Node& kept = add("kept");
    destroyListener::AddListener(kept, note("a"));
    destroyListener::AddListener(kept, note("b"));
    kept.destroy();
    EXPECT_EQ(calls, (Calls{"a", "b"}));

    calls.clear();
    Node& set = add("set");
    destroyListener::AddListener(set, note("old"));
    destroyListener::AddListener(set, note("old"));
    destroyListener::SetListener(set, note("new"));
    set.destroy();
    EXPECT_EQ(calls, Calls{"new"});

    Node& removed = add("removed");
    destroyListener::AddListener(removed, note("removed"));
    destroyListener::RemoveListener(removed);
    removed.destroy();
    EXPECT_EQ(calls, Calls{"new"});
}

TEST_F(SceneLife, SceneObjectOperations) {
    Node &parent = add("parent"), &child = add("child");
    parent.setScale(2);
    child.setScale(3);
    child.setLocalPosition({10, 20});
    const engine::Vec2 place = child.worldPosition();
    Util_SceneObject::SetParent(child, parent);
    // The scale still reads 3 under a parent scaled by 2, while the local position has to adapt
    // for the world position to stay.
    EXPECT_EQ(child.scale(), (engine::Vec2{3, 3}));
    EXPECT_EQ(child.worldPosition(), place);

    Node& other = *Node::make("other");
    other.setParent(&parent);
    // A child that takes the next one along must not confuse the walk.
    const engine::Ref<Node> next(other);
    child.onDestroy([&] { next->destroy(); });
    Util_SceneObject::DestroyAllChild(parent);
    EXPECT_TRUE(parent.children().empty());
}

TEST_F(SceneLife, OnlyOneGameManagerAndNoTestObjects) {
    // Without a manager Instance() throws instead of making one.
    EXPECT_THROW(Manager::GameManager::Instance(), std::runtime_error);
    Manager::GameManager& first = add("entrance").add<Manager::GameManager>();
    Node& second = add("entrance");
    second.add<Manager::GameManager>();
    EXPECT_EQ(&Manager::GameManager::Instance(), &first);
    EXPECT_EQ(second.get<Manager::GameManager>(), nullptr);
    EXPECT_EQ(first.node().parent(), &World::instance().survivors());

    // The Ref turns empty once the node is destroyed, so it can be asked after the step, when a
    // plain reference could not.
    const engine::Ref<Node> test(add("test"));
    test->add<CheckTest>();
    World::instance().step(0);
    EXPECT_FALSE(test);
}

}  // namespace
