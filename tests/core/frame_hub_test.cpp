/*
 * Drives the frame hub, ny_update, by hand and checks its tweens, frame callbacks, intervals,
 * delayed calls and quit callbacks. The fixture makes a fresh hub at time zero; callbacks write
 * names into one list, and step advances the hub by one frame and returns what that frame wrote.
 * Many tests change the hub from inside its own callbacks, since the order of the passes and the
 * entries a running pass may still see are the rules most easily broken.
 */
#include "core/hub/frame_hub.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <iterator>
#include <thread>

#include "engine/scene/world.h"
#include "tests/support/log_lines.h"

using nyFramework::ny_tweenType;
using nyFramework::ny_update;
using nyFramework::TweenerPtr;
using Calls = std::vector<std::string>;

namespace {

class FrameHub : public testing::Test {
  protected:
    // The world is reset first so that no earlier hub remains, and the static clock is set back
    // before the new hub starts from it.
    FrameHub() {
        engine::World::reset();
        ny_update::TotalTime = 0;
        ny_update::make();
    }
    // Dropping the hub here, while the members still exist, means no callback can write into a
    // dead list.
    ~FrameHub() override { engine::World::reset(); }

    std::function<void()> note(std::string name) {
        return [this, name] { calls.push_back(name); };
    }
    std::function<void(float)> noteFrame(std::string name) {
        return [this, name](float) { calls.push_back(name); };
    }
    // Whatever was noted before the step, such as the tick an interval gives on registration, is
    // cleared first; the result is that of this one frame.
    Calls step(float seconds = 1) {
        calls.clear();
        ny_update::Step(seconds);
        return calls;
    }

    LogLines log;
    Calls calls;
};

TEST_F(FrameHub, RunsThePassesInTheirOrder) {
    // The entries are registered against the order of the passes, so the result shows that the
    // pass decides and not the registration.
    ny_update::doLater("d", note("later"), 1);
    ny_update::doInterval(
        "c", [this](int n) { calls.push_back("tick" + std::to_string(n)); }, 1);
    ny_update::doUpdate("b", noteFrame("update"));
    ny_update::Tweener("a", noteFrame("tween"), 1, 0, note("finish"));
    // An interval calls back once inside doInterval, with number 0, before any frame.
    EXPECT_EQ(calls, Calls{"tick0"});
    EXPECT_EQ(step(), (Calls{"tween", "finish", "update", "tick1", "later"}));
}

TEST_F(FrameHub, RepeatsOneTickAFrameAndCountsAllCalls) {
    std::vector<int> ticks;
    const auto tick = [&](int n) { ticks.push_back(n); };
    // The count of 3 includes the tick on registration: 0 comes at once, 1 and 2 in the first two
    // steps, and the other three steps bring nothing.
    ny_update::doInterval("three", tick, 1, 3);
    for (int i = 0; i < 5; i++) step();
    EXPECT_EQ(ticks, (std::vector{0, 1, 2}));

    ticks.clear();
    ny_update::doInterval("stall", tick, 1);
    // At 3.5 the ticks due at 1, 2 and 3 are all late, but a frame gives just one. The next two
    // short steps bring 2 and 3, and the third brings none, as the next is due at 4.
    step(3.5f);
    EXPECT_EQ(ticks, (std::vector{0, 1}));
    step(0.1f);
    step(0.1f);
    step(0.1f);
    EXPECT_EQ(ticks, (std::vector{0, 1, 2, 3})) << "the missed ticks follow one a frame, then the clock is caught up";

    ticks.clear();
    // Registered again at 3.8, the interval is next due at 4.8. The step to 4.7 stays silent,
    // while the old schedule would have ticked at 4.
    ny_update::doInterval("stall", tick, 1);
    step(0.9f);
    EXPECT_EQ(ticks, std::vector{0}) << "a new registration starts over";

    ticks.clear();
    // The tick on registration already uses up a count of 1.
    ny_update::doInterval("once", tick, 1, 1);
    ny_update::RemoveInterval("stall");
    step(5);
    EXPECT_EQ(ticks, std::vector{0});
}

TEST_F(FrameHub, KeepsTimeAfterMonths) {
    constexpr int Rate = 60;
    // 100 days are 8,640,000 seconds. A float of that size moves in whole seconds, so adding 1/60
    // would change nothing; the clock and the due times need more precision.
    ny_update::TotalTime = 100. * 24 * 60 * 60;
    const TweenerPtr pulse = ny_update::Tweener("pulse", {}, 1);
    pulse->Play(ny_tweenType::LOOP);
    // The loop is made to begin at the present time, so half a second later its value has risen by
    // one half without wrapping round.
    pulse->paly_time = ny_update::TotalTime;
    const float begun = pulse->TweenValue();

    ny_update::doLater("later", note("later"), 1);
    ny_update::doInterval(
        "tick", [this](int number) { calls.push_back("tick" + std::to_string(number)); }, 1);
    for (int frame = 0; frame < Rate / 2; ++frame) EXPECT_EQ(step(1.f / Rate), Calls());
    EXPECT_NEAR(pulse->TweenValue(), begun + .5f, .01f);
    Calls second;
    // 30 frames have passed and 31 follow. The one beyond a full second allows for rounding in the
    // sum of sixtieths.
    for (int frame = 0; frame < Rate / 2 + 1; ++frame) std::ranges::copy(step(1.f / Rate), std::back_inserter(second));
    EXPECT_EQ(second, (Calls{"tick1", "later"}));
}

TEST_F(FrameHub, RunsDelayedCallsByDueTime) {
    // Delayed calls under one key add up instead of replacing each other. They run by due time,
    // and those due together in the order they were registered.
    ny_update::doLater("k", note("second"), 2);
    ny_update::doLater("k", note("third"), 2);
    ny_update::doLater("other", note("first"), 1);
    ny_update::doLater(
        "last",
        [this] {
            calls.push_back("fourth");
            // A call with no delay, added during the pass, still runs in that same pass.
            ny_update::doLater("again", note("at once"), 0);
        },
        2);
    EXPECT_EQ(step(2), (Calls{"first", "second", "third", "fourth", "at once"}));
    EXPECT_EQ(log.count("LayerLogic:again"), 1);

    // Text keys are compared by content: the key built here and the one built differently for
    // ClearLater are equal, and clearing drops both entries but not room8.
    for (const char* name : {"a", "b"}) ny_update::doLater(std::string("room") + "7", note(name), 1);
    ny_update::doLater("room8", note("c"), 1);
    ny_update::ClearLater("room" + std::to_string(7));
    EXPECT_EQ(step(), Calls{"c"});
}

TEST_F(FrameHub, KeysAreObjectsNotAddresses) {
    std::optional<engine::Object> owner(std::in_place);
    ny_update::doLater(*owner, note("old"), 1);
    ny_update::doUpdate(*owner, noteFrame("old frame"));
    // The new object is built in the same storage and so has the same address as the old one.
    // Clearing by it must not touch what was registered for its predecessor.
    owner.emplace();
    ny_update::ClearLater(*owner);
    ny_update::RemoveUpdate(*owner);
    EXPECT_EQ(step(), (Calls{"old frame", "old"}));
}

TEST_F(FrameHub, EachPassKeepsToItsOpeningEntries) {
    // An entry that removes itself still finishes its call, and the pass goes on with the next
    // one.
    ny_update::doUpdate("self", [this](float) {
        calls.push_back("self");
        ny_update::RemoveUpdate("self");
    });
    ny_update::doUpdate("changer", [this](float) {
        calls.push_back("changer");
        // The entry has not had its turn yet, so removing it keeps it from running in this very
        // pass.
        ny_update::RemoveUpdate("removed");
        // A replaced entry runs neither old nor new in this pass. In the next one it comes after
        // "stays", since replacing moves it to the end.
        ny_update::doUpdate("replaced", noteFrame("new"));
        ny_update::doUpdate("added", noteFrame("added"));
        ny_update::RemoveUpdate("changer");
    });
    ny_update::doUpdate("removed", noteFrame("removed"));
    ny_update::doUpdate("replaced", noteFrame("old"));
    ny_update::doUpdate("stays", noteFrame("stays"));
    EXPECT_EQ(step(), (Calls{"self", "changer", "stays"}));
    EXPECT_EQ(step(), (Calls{"stays", "new", "added"}));
}

TEST_F(FrameHub, IntervalsChangedDuringTheirPassWait) {
    const auto noteTick = [this](std::string name) { return [=, this](int) { calls.push_back(name); }; };
    ny_update::doInterval(
        "changer",
        [&](int n) {
            // Number 0 is the tick on registration. Skipping it puts the changes below inside the
            // interval pass.
            if (!n) return;
            ny_update::RemoveInterval("removed");
            // The registration ticks at once, which is the single "new" of this frame. With an
            // interval of 0 it then ticks once in each later frame.
            ny_update::doInterval("replaced", noteTick("new"), 0);
            ny_update::RemoveInterval("changer");
        },
        1);
    ny_update::doInterval("removed", noteTick("removed"), 1);
    ny_update::doInterval("replaced", noteTick("old"), 1);
    EXPECT_EQ(step(), Calls{"new"}) << "only the tick inside the registration";
    EXPECT_EQ(step(), Calls{"new"});
}

TEST_F(FrameHub, ExceptionsStopNobodyElse) {
    // Taking any arguments lets one lambda serve as every kind of callback here.
    const auto fail = [](auto&&...) { throw std::runtime_error("broken"); };
    // The last argument decides what follows an exception: true drops the callback, false keeps it
    // for the next frame.
    ny_update::doUpdate("removed", fail, true);
    ny_update::doUpdate("kept", fail, false);
    ny_update::doUpdate("after", noteFrame("after"));
    ny_update::doInterval(
        "tick",
        [&](int n) {
            // Throwing at 0 would throw out of doInterval itself, as the last check of this test
            // shows.
            if (n) fail();
        },
        1);
    ny_update::doLater("later", fail, 1);
    ny_update::Tweener("tween", fail, 1, 0, fail);
    EXPECT_EQ(step(), Calls{"after"});
    // Only lines that read exactly "broken" count: two frame callbacks, the interval, the delayed
    // call and one from the tween, whose other failure is logged with a prefix.
    EXPECT_EQ(log.count("broken"), 5);
    EXPECT_TRUE(log.has(engine::LogLevel::Error, "tweener error: broken"));

    log.clear();
    EXPECT_EQ(step(), Calls{"after"});
    EXPECT_EQ(log.count("broken"), 2) << "one frame callback and the repeating one stay";
    EXPECT_THROW(ny_update::doInterval("caller", fail, 1), std::runtime_error);
}

struct TweenCase {
    ny_tweenType mode;
    float duration, delay, time, value;
};

class TweenValues : public FrameHub, public testing::WithParamInterface<TweenCase> {};

TEST_P(TweenValues, FollowTheMode) {
    const TweenCase& c = GetParam();
    // No tween value is negative, so -1 would show that the callback never ran.
    float value = -1;
    const auto tween = ny_update::Tweener(
        "t", [&](float v) { value = v; }, c.duration, c.delay);
    tween->Play(c.mode);
    step(c.time);
    EXPECT_FLOAT_EQ(value, c.value);
}

// Worked cases: ONCE with delay 0.5 is still 0 at 0.25, reaches (1 - 0.5) / 1 = 0.5 at 1 and stays
// at 1 afterwards. With duration 4 at time 5, LOOP has wrapped to 1 / 4 = 0.25 and PINGPONG has
// turned back to 1 - 0.25 = 0.75. A duration of 0 yields 0 and must not divide by zero.
INSTANTIATE_TEST_SUITE_P(
    All, TweenValues,
    testing::Values(TweenCase{ny_tweenType::ONCE, 1, .5f, .25f, 0}, TweenCase{ny_tweenType::ONCE, 1, .5f, 1, .5f},
                    TweenCase{ny_tweenType::ONCE, 1, .5f, 9, 1}, TweenCase{ny_tweenType::ONCE, 0, 0, 1, 0},
                    TweenCase{ny_tweenType::ONCE, 4, 0, 5, 1}, TweenCase{ny_tweenType::LOOP, 4, 0, 5, .25f},
                    TweenCase{ny_tweenType::LOOP, 4, 0, 4, 0}, TweenCase{ny_tweenType::PINGPONG, 4, 0, 5, .75f},
                    TweenCase{ny_tweenType::PINGPONG, 4, 0, 6, .5f}));

TEST_F(FrameHub, FinishedTweensGoBackToThePool) {
    // The id is kept to recognize this tweener when the pool hands it out again at the end.
    int first = ny_update::Tweener("k", noteFrame("a"), 1, 0, note("a done"))->tween_id;
    // A second tween under the same key runs beside the first. Each one finishes before the next
    // is advanced, so "a done" comes before "b".
    ny_update::Tweener("k", noteFrame("b"), 1, 0, [this] {
        calls.push_back("b done");
        // A tween started from a finish callback waits for the next frame; with duration 0 it then
        // runs and finishes in that one.
        ny_update::Tweener("k", noteFrame("next"), 0, 0, note("next done"));
    });
    EXPECT_EQ(step(), (Calls{"a", "a done", "b", "b done"}));
    EXPECT_EQ(step(), (Calls{"next", "next done"}));
    EXPECT_EQ(step(), Calls{});
    EXPECT_EQ(ny_update::Tweener("new", {}, 1)->tween_id, first);
}

TEST_F(FrameHub, ClearedTweensEndSilently) {
    const auto held = ny_update::Tweener("k", noteFrame("held"), 1, 0, note("done"));
    // This tween stands before its victim in the pass, so the victim is cleared on the frame in
    // which it would have run and finished.
    ny_update::Tweener(
        "killer", [](float) { ny_update::ClearTweener("victim"); }, 1);
    ny_update::Tweener("victim", noteFrame("victim"), 1, 0, note("victim done"));
    ny_update::ClearTweener("k");
    EXPECT_EQ(step(), Calls{});

    // The pool may hand out the cleared tweener again, so the old handle alone does not prove
    // ownership; the key passed with it has to match too.
    const auto other = ny_update::Tweener("other", noteFrame("other"), 1);
    ny_update::RemoveTweener("k", held);
    // Half a second leaves the tween unfinished, so the silence after the next removal comes from
    // the removal.
    EXPECT_EQ(step(.5f), Calls{"other"}) << "an old handle must not stop somebody else's tween";
    ny_update::RemoveTweener("other", other);
    EXPECT_EQ(step(), Calls{});
}

/// Calls the hub when it dies, as a captured panel does.
struct Farewell {
    ~Farewell() {
        ny_update::ClearLater("x");
        ny_update::RemoveUpdate("x");
        ny_update::ClearTweener("x");
    }
};

TEST_F(FrameHub, DyingCallbacksMayCallTheHub) {
    // The callback itself does nothing but own a Farewell, whose destructor calls the hub whenever
    // the last copy of the callback is dropped.
    const auto burden = [] { return [farewell = std::make_shared<Farewell>()](auto&&...) {}; };
    // The second round registers the same keys again, so replaced callbacks die inside the hub;
    // the calls after the loop make the others die by removal. A hub that dropped them while
    // holding a lock or walking its lists could hang or break here.
    for (int round = 0; round < 2; round++) {
        ny_update::doUpdate("a", burden());
        ny_update::doInterval("a", burden(), 1);
        ny_update::doLater("a", burden(), 1);
        ny_update::Tweener("a", burden(), 1, 0, burden())->SetCuve([f = std::make_shared<Farewell>()](float v) {
            return v;
        });
        ny_update::doApplicationQuit("a", burden());
    }
    ny_update::ClearLater("a");
    ny_update::ClearTweener("a");
    ny_update::RemoveInterval("a");
    ny_update::RemoveUpdate("a");
    ny_update::Tweener("a", {}, 1);
}

TEST_F(FrameHub, TakesFrameCallbacksFromOtherThreads) {
    std::atomic<int> runs = 0;
    std::thread other([&] {
        for (int i = 0; i < 1000; i++)
            ny_update::doUpdate("t" + std::to_string(i), [&runs, i](float) {
                runs++;
                // Each callback removes itself on its first run, so the total is exact however the
                // two threads interleave.
                ny_update::RemoveUpdate("t" + std::to_string(i));
            });
    });
    while (runs < 500) ny_update::Step(0);
    other.join();
    // Callbacks registered after the last step of the loop get their run here, once the other
    // thread has finished.
    ny_update::Step(0);
    EXPECT_EQ(runs, 1000);
}

TEST_F(FrameHub, ANewHubStartsEmpty) {
    ny_update::doUpdate("old", noteFrame("old"));
    ny_update::doLater("old", note("old"), 0);
    // Making a hub anew drops the entries of the one before, including a delayed call that is
    // already due.
    ny_update::make();
    EXPECT_EQ(step(), Calls{});
}

TEST_F(FrameHub, WithoutAHubNothingIsTaken) {
    // Without a hub a registration is ignored altogether: the interval does not even give its
    // first tick, the tweener is null, and a hub made later knows nothing of them.
    engine::World::reset();
    ny_update::doInterval(
        "a", [this](int) { calls.push_back("tick"); }, 1);
    ny_update::doUpdate("a", noteFrame("update"));
    EXPECT_EQ(ny_update::Tweener("a", noteFrame("tween"), 1), nullptr);
    EXPECT_TRUE(calls.empty());
    ny_update::make();
    EXPECT_EQ(step(), Calls{});
}

TEST_F(FrameHub, TellsItsCensus) {
    ny_update::doUpdate("u1", noteFrame(""));
    ny_update::doUpdate("u2", noteFrame(""));
    ny_update::doLater(
        "l", [] {}, 9);
    ny_update::Tweener("t", {}, 9);
    ny_update::Tweener("t", {}, 9);
    log.clear();
    // The delays and durations of 9 keep those entries alive past this step, which makes the hub
    // log its census.
    step(5);
    ASSERT_EQ(log.lines().size(), 1u);
    const std::string text = log.lines()[0].text;
    // The test registers no interval, yet one is counted: the hub keeps one itself. Its entry and
    // the delayed calls are not compared, only the counts, the update keys and the tweener line.
    EXPECT_EQ(text.substr(0, text.find("interval: ")), "uc:2, ic:1, lc:1, tc:2 \nupdate: [u1],[u2],\n");
    // Tweens under one key are listed once with their number, so two under t read t_2.
    EXPECT_EQ(text.substr(text.rfind('\n')), "\ntweener: [t_2],");
}

TEST_F(FrameHub, RunsQuitCallbacksOnce) {
    // The exception must neither stop the callbacks after it nor be logged under its own text. A
    // key registered twice keeps the later callback, and an empty one must do no harm.
    ny_update::doApplicationQuit("a", [] { throw std::runtime_error("dropped"); });
    ny_update::doApplicationQuit("b", note("replaced"));
    ny_update::doApplicationQuit("b", note("b"));
    ny_update::doApplicationQuit("c", {});
    engine::World::instance().quit();
    EXPECT_EQ(calls, Calls{"b"});
    EXPECT_EQ(log.count("============ 退出"), 1);
    EXPECT_EQ(log.count("dropped"), 0);
}

}  // namespace
