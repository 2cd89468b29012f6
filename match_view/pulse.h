#pragma once

#include <cmath>
#include <memory>
#include <numbers>

#include "ui/look/tweens.h"

namespace Game {

/// From 0 to 1 and back, softest where it turns.
inline float thereAndBack(float v) {
    return std::sin(std::numbers::pi_v<float> * v);
}

/// Fast at first.
inline float slowing(float v) {
    return std::sin(v * std::numbers::pi_v<float> / 2);
}
/// Slow at first.
inline float hastening(float v) {
    return 1 - slowing(1 - v);
}

/// An object swells to `size` and is what it was again.
inline void pulse(engine::Node& node, float size, float seconds) {
    const auto tween = std::make_shared<tweenScale>(node, seconds);
    tween->From = {1, 1};
    tween->To = {size, size};
    tween->Curve = thereAndBack;
    tween->Play();
}

}  // namespace Game
