/*
 * Runs the beats in turn and finishes the guide when next() is called after the last.
 */
#include "match/tutorial/match_script.h"

using nyFramework::ny_update;

namespace GameGuide {

void match_script::next() {
    if (begun_ == beats_.size()) return guide_finish();
    // Counted before the beat runs, because a beat may call next() from within.
    beats_[begun_++](*this);
}

void match_script::after(float seconds, std::function<void()> then) {
    ny_update::doLater(timers(), std::move(then), seconds);
}

void match_script::when(std::function<bool()> ready, std::function<void()> then) {
    ny_update::doUpdate(timers(), [this, ready = std::move(ready), then = std::move(then)](float) {
        if (!ready()) return;
        // Removed first, since then() may start another wait under the same timers.
        ny_update::RemoveUpdate(timers());
        then();
    });
}

}  // namespace GameGuide
