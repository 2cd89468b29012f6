#include "ui/look/arrival.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/drawing/draw_world.h"
#include "engine/host/window.h"
#include "engine/scene/graphic.h"
#include "engine/scene/node.h"

namespace {

constexpr float Seconds = .28f, TurnsAt = .6f;
constexpr float LeaveSeconds = .16f, LeaveScale = .9f;
/// The share of its way that it goes too far.
constexpr float Beyond = .25f;
/// A panel's first frame may be long, because its pictures are read; its arrival is seen all the same.
constexpr float LongestStep = 1 / 30.f;

}  // namespace

float Arrival::sizeAt(float v) const {
    constexpr float HalfPi = std::numbers::pi_v<float> / 2;
    const float way = 1 - from_;
    if (v < TurnsAt) return from_ + way * (1 + Beyond) * std::sin(v / TurnsAt * HalfPi);
    return 1 + way * Beyond * (1 + std::cos((v - TurnsAt) / (1 - TurnsAt) * 2 * HalfPi)) / 2;
}

void Arrival::created() {
    size_ = node().scale();
    const engine::Node* shade = node().find("shade");
    if (shade && shade->graphic()) {
        shade_ = shade->graphic();
        darkness_ = shade_->alpha();
    }
}

void Arrival::enabled() {
    time_ = 0;
    show(0);
}

void Arrival::show(float v) {
    node().setScale(size_ * sizeAt(v));
    if (shade_) shade_->setAlpha(darkness_ * v);
}

void Arrival::update(float seconds) {
    if (time_ >= Seconds || engine::keepsPicture()) return;
    time_ = std::min(time_ + std::min(seconds, LongestStep), Seconds);
    show(time_ / Seconds);
}

void Arrival::disabled() {
    show(1);
    // Not when everything around it goes too.
    if (node().alive() && !node().active()) engine::drawLeaving(node(), LeaveSeconds, LeaveScale);
}
