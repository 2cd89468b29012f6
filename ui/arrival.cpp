#include "ui/arrival.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/node.h"

namespace {

constexpr float Seconds = .28f, From = .8f, Beyond = 1.05f, TurnsAt = .6f;
/// A panel's first frame may be long, because its pictures are read; its arrival is seen all the same.
constexpr float LongestStep = 1 / 30.f;

float sizeAt(float v) {
    constexpr float HalfPi = std::numbers::pi_v<float> / 2;
    if (v < TurnsAt) return From + (Beyond - From) * std::sin(v / TurnsAt * HalfPi);
    return 1 + (Beyond - 1) * (1 + std::cos((v - TurnsAt) / (1 - TurnsAt) * 2 * HalfPi)) / 2;
}

}  // namespace

void Arrival::enabled() {
    time_ = 0;
    node().setScale(From);
}

void Arrival::update(float seconds) {
    if (time_ >= Seconds) return;
    time_ = std::min(time_ + std::min(seconds, LongestStep), Seconds);
    node().setScale(sizeAt(time_ / Seconds));
}

void Arrival::disabled() {
    node().setScale(1);
}
