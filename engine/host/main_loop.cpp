#include "engine/host/main_loop.h"

#include <algorithm>
#include <chrono>
#include <thread>

#include "engine/base/clock.h"
#include "engine/host/audio.h"
#include "engine/host/headset.h"
#include "engine/scene/world.h"

namespace engine {
namespace {

constexpr double BetweenFrames = 1 / 60., BetweenLooksWhilePaused = .05;
constexpr float LongestFrame = 1 / 3.f;

void sleep(double seconds) {
    if (seconds > 0) std::this_thread::sleep_for(std::chrono::duration<double>(seconds));
}

}  // namespace

float FramePace::begin(double now) {
    const auto time = static_cast<float>(now - last_);
    last_ = now;
    // Counted from when the frame was due, so that small delays do not add up; lost frames stay lost.
    due_ = std::max(due_ + BetweenFrames, now);
    return std::min(time, LongestFrame);
}

void FramePace::skip(double now) {
    due_ = last_ = now;
}

void runFrames(Window& window) {
    FramePace pace(monotonicSeconds());
    while (window.handleEvents()) {
        const bool paused = World::instance().paused();
        pauseSounds(paused);
        // Who looks at something else does not see that he is heard.
        muteMicrophones(paused);
        if (paused) {
            sleep(BetweenLooksWhilePaused);
            pace.skip(monotonicSeconds());
            continue;
        }
        World::instance().step(pace.begin(monotonicSeconds()));
        if (window.draw()) pace.skip(monotonicSeconds());
        sleep(pace.wait(monotonicSeconds()));
    }
}

}  // namespace engine
