/*
 * Checks two small helpers: InputManage, which gives a key press to its newest listener, and
 * WaitForTimeLoopManage, which runs a list of actions with a pause after each. Listeners stay
 * subscribed as long as their Hearing is kept, so the first test steers them through a map of
 * owners. The second makes its own world and hub, as the pauses pass only when the hub is stepped.
 */
#include <gtest/gtest.h>

#include <map>

#include "core/hub/frame_hub.h"
#include "core/hub/input_manage.h"
#include "core/hub/timed_waits.h"
#include "engine/scene/world.h"

using nyFramework::ny_update;
using Calls = std::vector<std::string>;

namespace {

TEST(InputManage, OnlyTheNewestListenerHearsOneKey) {
    Calls calls;
    std::map<std::string, engine::Hearing> owners;
    const auto listen = [&](const std::string& name) {
        owners[name] = InputManage::Add([&, name](int key) {
            calls.push_back(name + std::to_string(key));
            // Dropping its own Hearing unsubscribes the listener from within its call, so the next
            // press goes to the one before it.
            if (key == InputManage::Return) owners.erase(name);
        });
    };
    InputManage::pressed(true, false);
    listen("home");
    listen("panel");
    // The first flag stands for key 27 and the second for 13. With both set only 27 is reported,
    // and only to the panel.
    InputManage::pressed(true, true);
    InputManage::pressed(false, true);
    InputManage::pressed(true, false);
    InputManage::pressed(false, false);
    owners.erase("home");
    InputManage::pressed(true, false);
    EXPECT_EQ(calls, (Calls{"panel27", "panel13", "home27"}));
}

TEST(TimedWaits, RunsActionsWithPausesUntilStopped) {
    engine::World::reset();
    ny_update::make();
    Calls calls;
    const auto note = [&](std::string name) { return [&calls, name] { calls.push_back(name); }; };
    {
        const engine::Ref<engine::Node> view = engine::Node::make("view");
        auto& loop = view->add<Manager::WaitForTimeLoopManage>();
        // With no actions there is nothing to wait for, and the end callback runs at once.
        loop.Play(1, {}, note("nothing to do"));
        // Action 0 runs inside Play, 1 after one second, 2 after two. The end also waits its
        // second, so it comes at three and not together with the last action.
        loop.Play(1, {note("0"), note("1"), note("2")}, note("end"));
        EXPECT_EQ(calls, (Calls{"nothing to do", "0"}));
        ny_update::Step(1);
        EXPECT_EQ(calls.back(), "1");
        ny_update::Step(1);
        ny_update::Step(0.5f);
        EXPECT_EQ(calls.back(), "2");
        ny_update::Step(0.5f);
        EXPECT_EQ(calls.back(), "end");

        calls.clear();
        // Two runs go on side by side. In the next step the first one's action calls Stop, which
        // ends both before the second can go on.
        loop.Play(1, {note("a"), [&] { loop.Stop(); }, note("never")}, note("never"));
        loop.Play(1, {note("b"), note("never")}, note("never"));
        ny_update::Step(1);
        // Stop does not disable the component, so a new run starts; destroying the node then has
        // to end it.
        loop.Play(1, {note("c"), note("never")}, note("never"));
        view->destroy();
    }
    // Stepping well past every pause shows that no run outlives its node.
    for (int i = 0; i < 5; i++) ny_update::Step(1);
    EXPECT_EQ(calls, (Calls{"a", "b", "c"}));
    engine::World::reset();
}

}  // namespace
