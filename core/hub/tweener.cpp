/*
 * Advances a value over time and tells its callbacks. Each tweenUpdate adds the frame's seconds,
 * runs the update callback and then, in ONCE mode, looks whether the time is up. The value is not
 * stored but worked out from the play time when TweenValue is asked.
 */
#include "core/hub/tweener.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "core/tools/guard.h"
#include "core/tools/loger.h"

namespace nyFramework {

double ny_tweener::tween_time() const {
    // Stays 0 until the delay is over.
    return std::max(0., paly_time - delay);
}

float ny_tweener::TweenValue() const {
    // Avoids a division by zero; the curve isn't asked either.
    if (duration <= 0) return 0;
    double share = tween_time() / duration;
    switch (TType) {
        case ny_tweenType::ONCE:
            share = std::min(share, 1.);
            break;
        case ny_tweenType::LOOP:
            share = std::fmod(share, 1.);
            break;
        case ny_tweenType::PINGPONG:
            // One round is two durations: 3 seconds at a duration of 2 give 1.5, which folds back
            // to 0.5.
            share = std::fmod(share, 2.);
            if (share > 1) share = 2 - share;
            break;
    }
    if (isFinish) share = 1;
    const auto value = static_cast<float>(share);
    return _curve_func ? _curve_func(value) : value;
}

// Callbacks, curve, mode, duration and delay stay.
void ny_tweener::Reset() {
    paly_time = 0;
    isPlaying = isFinish = false;
}

void ny_tweener::PlayForwards() {
    Reset();
    isForward = isPlaying = true;
    TType = ny_tweenType::ONCE;
}

void ny_tweener::PlayBackwards() {
    PlayForwards();
    isForward = false;
}

void ny_tweener::Play(ny_tweenType mode) {
    TType = mode;
    // Goes on from the time where Pause stopped it; a finished tween needs Reset first.
    isPlaying = true;
}

void ny_tweener::Clear() {
    event_update.reset();
    event_finish.reset();
}

void ny_tweener::tweenUpdate(float seconds) {
    if (isFinish || !isPlaying) return;
    paly_time += seconds;
    // The copy keeps the function alive if it calls Clear. It runs during the delay too.
    if (const Callback running = event_update) {
        try {
            (*running)();
        } catch (...) {
            Loger::Error("tweener error: " + failureMessage());
        }
    }
    // Checked after the update, so that the callback has seen the end value before the finish.
    if (TType == ny_tweenType::ONCE && duration <= tween_time()) tween_finish();
}

void ny_tweener::tween_finish() {
    if (isFinish) return;
    // Set first, so a callback that calls this again does nothing. The exchange lets the finish
    // callback go after one run.
    isFinish = true;
    if (const Callback running = std::exchange(event_finish, nullptr)) (*running)();
}

}  // namespace nyFramework
