/*
 * Builds, chains and inverts the 2D transforms declared in the header.
 */
#include "engine/base/geometry.h"

#include <numbers>

namespace engine {

Transform Transform::of(Vec2 position, float degrees, Vec2 scale) {
    // Without a turn the parts stay exact, free of rounding from sine and cosine.
    if (degrees == 0) return {scale.x, 0, 0, scale.y, position.x, position.y};
    const float angle = degrees * std::numbers::pi_v<float> / 180;
    const float cosine = std::cos(angle), sine = std::sin(angle);
    return {cosine * scale.x, sine * scale.x, -sine * scale.y, cosine * scale.y, position.x, position.y};
}

Transform Transform::operator*(const Transform& inner) const {
    // The inner origin is a point, so it takes this transform's shift too; the other columns are
    // directions and do not.
    const Vec2 origin = apply({inner.tx, inner.ty});
    return {a * inner.a + c * inner.b,
            b * inner.a + d * inner.b,
            a * inner.c + c * inner.d,
            b * inner.c + d * inner.d,
            origin.x,
            origin.y};
}

Transform Transform::inverse() const {
    const float all = area();
    if (all == 0) return {0, 0, 0, 0, 0, 0};
    const Transform turned{d / all, -b / all, -c / all, a / all, 0, 0};
    // Undoes the shift after the scale: scale 2 moved by 10 gives scale 0.5 and shift -5.
    const Vec2 origin = turned.apply({tx, ty});
    return {turned.a, turned.b, turned.c, turned.d, -origin.x, -origin.y};
}

}  // namespace engine
