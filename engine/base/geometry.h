#pragma once

#include <cmath>
#include <cstdint>

namespace engine {

struct Vec2 {
    float x = 0, y = 0;

    friend bool operator==(const Vec2&, const Vec2&) = default;
    friend Vec2 operator+(Vec2 a, Vec2 b) { return {a.x + b.x, a.y + b.y}; }
    friend Vec2 operator-(Vec2 a, Vec2 b) { return {a.x - b.x, a.y - b.y}; }
    friend Vec2 operator*(Vec2 a, float f) { return {a.x * f, a.y * f}; }
    friend Vec2 operator*(Vec2 a, Vec2 b) { return {a.x * b.x, a.y * b.y}; }
    Vec2& operator+=(Vec2 b) { return *this = *this + b; }
    Vec2& operator-=(Vec2 b) { return *this = *this - b; }
    float length() const { return std::hypot(x, y); }
};

/// Lower left corner and size; y points up.
struct Rect {
    float x = 0, y = 0, w = 0, h = 0;

    bool contains(Vec2 p) const { return p.x >= x && p.y >= y && p.x < x + w && p.y < y + h; }
    Vec2 center() const { return {x + w / 2, y + h / 2}; }
    bool empty() const { return w <= 0 || h <= 0; }
};

/// Colour parts between 0 and 1.
struct Color {
    float r = 1, g = 1, b = 1, a = 1;

    friend bool operator==(const Color&, const Color&) = default;
    friend Color operator*(Color p, Color q) { return {p.r * q.r, p.g * q.g, p.b * q.b, p.a * q.a}; }
    static constexpr Color hex(std::uint32_t rgb, float alpha = 1) {
        const auto part = [rgb](int shift) { return static_cast<float>(rgb >> shift & 255) / 255.f; };
        return {part(16), part(8), part(0), alpha};
    }
};

/// Moves, turns and scales points: x' = a x + c y + tx, y' = b x + d y + ty.
struct Transform {
    float a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;

    static Transform of(Vec2 position, float degrees, Vec2 scale);
    Vec2 apply(Vec2 p) const { return {a * p.x + c * p.y + tx, b * p.x + d * p.y + ty}; }
    /// First `inner`, then this.
    Transform operator*(const Transform& inner) const;
    /// How much larger areas become; negative when mirrored, 0 when everything is flattened.
    float area() const { return a * d - b * c; }
    /// The way back; a flattened picture (scale 0) has none and gives the origin.
    Transform inverse() const;
};

}  // namespace engine
