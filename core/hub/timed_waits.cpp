/*
 * Puts calls off by means of the frame hub, with the component as their key. A list of actions
 * runs as a chain in which each step books the next one.
 */
#include "core/hub/timed_waits.h"

#include "core/hub/frame_hub.h"

namespace Manager {

using nyFramework::ny_update;

void WaitForTimeManage::SetWaitForTime(float time, std::function<void()> func) {
    ny_update::doLater(*this, std::move(func), time);
}

void WaitForTimeLoopManage::Play(float time, std::vector<Action> func, Action finsh) {
    goOn(std::make_shared<Routine>(time, std::move(func), std::move(finsh)));
}

void WaitForTimeLoopManage::goOn(const std::shared_ptr<Routine>& routine) {
    // With actions a and b and a time of 2, a runs at once, b after 2 seconds and finsh after 4.
    // An empty list finishes at once.
    if (routine->next == routine->func.size()) return routine->finsh ? routine->finsh() : void();
    // Before the action, which may stop everything.
    ny_update::doLater(
        *this, [this, routine] { goOn(routine); }, routine->time);
    routine->func[routine->next++]();
}

void WaitForTimeLoopManage::Stop() {
    ny_update::ClearLater(*this);
}

}  // namespace Manager
