/*
 * Pins down how callbacks end: timers stop when the Timers object they were started on goes, and a
 * listener stops when its Hearing is reset, even in the middle of a raise.
 */
#include <gtest/gtest.h>

#include <optional>

#include "core/hub/frame_hub.h"
#include "engine/base/signal.h"
#include "engine/scene/world.h"

using nyFramework::ny_update;
using nyFramework::Timers;

TEST(Timers, EndWithTheirOwner) {
    ny_update::make();
    int calls = 0;
    const auto start = [&calls](const Timers& timers) {
        ny_update::doLater(
            timers, [&calls] { ++calls; }, .1f);
        ny_update::doUpdate(timers, [&calls](float) { ++calls; });
        ny_update::doInterval(
            timers, [&calls](int) { ++calls; }, .1f);
        ny_update::Tweener(
            timers, [&calls](float) { ++calls; }, .1f);
    };
    std::optional<Timers> owner(std::in_place);
    start(*owner);
    const Timers copy = *owner;
    start(copy);
    owner.reset();
    const int before = calls;
    // A step of .01 is too short for the .1 delays, so the copy's frame call and tween add one
    // each.
    ny_update::Step(.01f);
    EXPECT_EQ(calls, before + 2) << "only the copy's frame call and tween";
    engine::World::reset();
}

TEST(Hearing, TakesItselfOffAlsoWhileTheSignalIsRaised) {
    int heard = 0;
    std::optional<engine::Signal<>> signal(std::in_place);
    engine::Hearing second;
    const engine::Hearing first = signal->hear([&] {
        ++heard;
        second.reset();
    });
    second = signal->hear([&] { heard += 10; });
    signal->raise();
    signal->raise();
    EXPECT_EQ(heard, 2);
    // `first` outlives the signal, so its destructor has to cope with that.
    signal.reset();
}
