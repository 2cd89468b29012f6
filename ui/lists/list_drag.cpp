/*
 * Turns a finger's drag into movement of one node along one axis. The toucher's events lead to
 * begin, step and release; release lets the node glide on, and springBack then returns it between
 * its limits. Glide and return run as updates under this object's identity, so stop ends whichever
 * is active. Every movement goes through setPlace, which tells `placed`.
 */
#include "ui/lists/list_drag.h"

#include <algorithm>
#include <cmath>

#include "core/hub/frame_hub.h"

using nyFramework::ny_update;

namespace {

constexpr float LongestStep = 200, FarOutside = 400, Damping = .6f, FarDamping = .1f;
constexpr float OutsideBrake = 20, SlowestReturn = 3000;

}  // namespace

ListDrag::ListDrag(Options options) : options_(std::move(options)), toucher_(ny_toucher::of(*options_.viewport)) {
    onBegin_ = toucher_->event_mBegin.add([this](engine::Vec2) { begin(); });
    onMove_ = toucher_->event_move.add([this](engine::Vec2 delta) {
        // While the toucher is leaving, a speed that was already measured stays as it is, for
        // release to use.
        if (!toucher_->leaving || touchSpeed == 0) step(delta);
    });
    // On its own: whoever hears of the release may end the list, and then nothing is left to move.
    onReleased_ = toucher_->event_up.add([this](engine::Vec2) {
        if (const auto released = options_.released) released();
    });
    onUp_ = toucher_->event_up.add([this](engine::Vec2) {
        // Without a speed, release skips the glide and only springs back.
        if (toucher_->rested) touchSpeed = 0;
        release();
    });
}

ListDrag::~ListDrag() {
    stop();
    if (!toucher_) return;
    toucher_->event_mBegin.remove(onBegin_);
    toucher_->event_move.remove(onMove_);
    toucher_->event_up.remove(onReleased_);
    toucher_->event_up.remove(onUp_);
}

void ListDrag::stop() {
    ny_update::RemoveUpdate(*this);
}

float ListDrag::place() const {
    return options_.vertical() ? options_.moved->offset().y : options_.moved->offset().x;
}

void ListDrag::setPlace(float place) {
    engine::Vec2 offset = options_.moved->offset();
    (options_.vertical() ? offset.y : offset.x) = place;
    options_.moved->setOffset(offset);
    if (options_.placed) options_.placed();
}

void ListDrag::jumpTo(float place) {
    stop();
    setPlace(place);
}

void ListDrag::begin() {
    stop();
    // Else a touch without a movement would fling with the speed of the one before.
    touchSpeed = 0;
}

void ListDrag::step(engine::Vec2 delta) {
    touchSpeed = options_.vertical() ? delta.y : delta.x;
    const Limits limits = options_.limits();
    const float from = place();
    // Only the movement is capped; touchSpeed keeps the full step.
    float move = std::clamp(touchSpeed, -LongestStep, LongestStep);
    if (options_.stepped) options_.stepped(from, move);
    const auto outside = [&](float by) {
        return from + move < limits.lowest() - by || from + move > limits.highest() + by;
    };
    // With the upper end at 0, a step of 100 from 390 is damped to 60; that still ends beyond 400,
    // so it shrinks to 6.
    if (outside(0)) move *= Damping;
    if (outside(FarOutside)) move *= FarDamping;
    setPlace(from + move);
}

void ListDrag::release() {
    if (touchSpeed == 0) return springBack();
    // Units per frame, as the finger's last step was.
    ny_update::doUpdate(*this,
                        [this, limits = options_.limits(), at = place(), speed = touchSpeed](float seconds) mutable {
                            at += speed;
                            // The speed falls evenly and is used up after about a second inside
                            // the limits, or a twentieth of that outside.
                            speed -= touchSpeed * seconds * (limits.inside(at) ? 1 : OutsideBrake);
                            setPlace(at);
                            // The product stays positive until the speed reaches zero or changes
                            // its sign.
                            if (speed * touchSpeed > 0) return;
                            stop();
                            springBack();
                        });
}

void ListDrag::springBack() {
    const Limits limits = options_.limits();
    const float goal = std::clamp(place(), limits.lowest(), limits.highest());
    if (goal == place()) return;
    // Here the speed counts per second: at 3000 and 60 frames a second, 120 units take steps of
    // 50, 50 and 20.
    const float speed = std::max(std::abs(touchSpeed), SlowestReturn);
    ny_update::doUpdate(*this, [this, goal, speed](float seconds) {
        const float way = goal - place(), most = speed * seconds;
        const bool arrives = std::abs(way) <= most;
        // The last step lands exactly on the goal, so it cannot overshoot.
        setPlace(arrives ? goal : place() + std::copysign(most, way));
        if (arrives) stop();
    });
}
