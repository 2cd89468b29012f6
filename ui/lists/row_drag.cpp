#include "ui/lists/row_drag.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

#include "core/hub/frame_hub.h"
#include "engine/scene/world.h"

using nyFramework::ny_update;

namespace {

/// How far the rows can be drawn past an end.
constexpr float HeldBand = 400, FlyingBand = 50;
/// In units per second, and by how much it falls in each frame.
constexpr float FastestFling = 4000, Brake = 80, OutsideBrake = 320;
constexpr float ReturnSeconds = .2f;

}  // namespace

RowDrag::RowDrag(Options options) : options_(std::move(options)), toucher_(ny_toucher::of(*options_.list)) {
    onDown_ = toucher_->event_down.add([this](engine::Vec2) { touch(); });
    onBegin_ = toucher_->event_mBegin.add([this](engine::Vec2) { touch(); });
    onMove_ = toucher_->event_move.add([this](engine::Vec2 delta) {
        held_ = true;
        if (options_.dragable() && (!toucher_->leaving || lastStep_ == 0)) moveBy(delta.y);
    });
    onUp_ = toucher_->event_up.add([this](engine::Vec2) { letGo(); });
}

RowDrag::~RowDrag() {
    stop();
    if (!toucher_) return;
    toucher_->event_down.remove(onDown_);
    toucher_->event_mBegin.remove(onBegin_);
    toucher_->event_move.remove(onMove_);
    toucher_->event_up.remove(onUp_);
}

void RowDrag::stop() {
    ny_update::RemoveUpdate(*this);
}

void RowDrag::touch() {
    stop();
    lastStep_ = 0;
    options_.touched();
}

void RowDrag::moveBy(float way) {
    const std::optional<Edges> now = options_.edges();
    if (!now) return;
    const float band = held_ ? HeldBand : FlyingBand;
    const float above = now->topLimit - now->topShow, below = now->bottomShow - now->bottomLimit;
    const bool pastTop = way < 0 && above > 0, pastBottom = way > 0 && below > 0;
    outside_ = pastTop || pastBottom;
    // Past an end the rows follow less and less, and never further than the band is long: who flies beyond it is put
    // back to its end.
    if (pastTop) way = std::max(way * std::max((band - above) / band, 0.f), above - band);
    if (pastBottom) way = std::min(way * std::max((band - below) / band, 0.f), band - below);
    lastStep_ = outside_ ? 0 : way;
    options_.content->setLocalPosition(options_.content->localPosition() + engine::Vec2{0, way});
    options_.moved();
}

void RowDrag::letGo() {
    held_ = false;
    if (!options_.dragable()) return;
    const float frame = engine::World::instance().frameTime();
    if (lastStep_ == 0 || toucher_->rested || frame <= 0) return returnToLimit();
    const float start = std::clamp(lastStep_ / frame, -FastestFling, FastestFling);
    ny_update::doUpdate(*this, [this, speed = start](float seconds) mutable {
        moveBy(speed * seconds);
        const float slower = std::abs(speed) - (outside_ ? OutsideBrake : Brake);
        speed = slower > 0 ? std::copysign(slower, speed) : 0;
        if (speed != 0) return;
        stop();
        returnToLimit();
    });
}

/// 0 for rows that stand where they may rest.
float RowDrag::wayToLimit() const {
    const std::optional<Edges> now = options_.edges();
    if (!now) return 0;
    return now->topShow < now->topLimit         ? now->topLimit - now->topShow
           : now->bottomShow > now->bottomLimit ? now->bottomLimit - now->bottomShow
                                                : 0;
}

void RowDrag::returnToLimit() {
    if (wayToLimit() == 0) return;
    // Measured anew in each frame: more rows may come meanwhile.
    ny_update::doUpdate(*this, [this, time = 0.f, left = 1.f](float seconds) mutable {
        time += seconds;
        const float part = std::min(time / ReturnSeconds, 1.f);
        const float next = 1 - std::sin(part * std::numbers::pi_v<float> / 2);
        const engine::Vec2 way{0, wayToLimit() * (1 - next / left)};
        options_.content->setLocalPosition(options_.content->localPosition() + way);
        left = next;
        if (part == 1) stop();
    });
}
