/*
 * Builds triangles for filled round rectangles and for dashed lines along their edges. One walk
 * around the edge feeds both: the fill turns every point into an inner and an outer vertex, while
 * the stitches cut the points into short lines that become strokes. Everything is appended, with
 * indices counted from the vertices already in the mesh, so several shapes can share one mesh. The
 * y axis points up here.
 */
#include "engine/drawing/shape_mesh.h"

#include <algorithm>
#include <numbers>

namespace engine {
namespace {

constexpr float QuarterTurn = std::numbers::pi_v<float> / 2;

struct EdgePoint {
    // `outward` has length 1 on a round corner and the square root of 2 on a sharp one.
    Vec2 place, outward;
};

/// Visits the edge clockwise from the left end of the upper one, with the direction in which it looks.
template <class Visit>
void walkEdge(const Rect& rect, float radius, Visit visit) {
    // Each axis has its own limit: radius 20 in a rectangle of 100 by 10 gives rx 20 and ry 5.
    const float rx = std::clamp(radius, 0.f, rect.w / 2), ry = std::clamp(radius, 0.f, rect.h / 2);
    // Larger corners get more steps: radius 12 gives 12 / 3 + 3 = 7, and from 39 on it stays at
    // 16. Without a radius on both axes, a corner is a single point.
    const int steps = rx <= 0 || ry <= 0 ? 0 : std::clamp(static_cast<int>(std::max(rx, ry) / 3) + 3, 4, 16);
    const float left = rect.x + rx, right = rect.x + rect.w - rx, low = rect.y + ry, high = rect.y + rect.h - ry;
    const Vec2 centers[] = {{right, high}, {right, low}, {left, low}, {left, high}};
    for (int corner = 0; corner < 4; ++corner)
        for (int step = 0; step <= steps; ++step) {
            const float part = steps ? static_cast<float>(step) / static_cast<float>(steps) : .5f;
            // The first corner turns from straight up to the right, and each later one goes on
            // where the last ended. The straight edges come from the jump between two centers. A
            // sharp corner uses the middle of its turn, the diagonal.
            const float angle = QuarterTurn * (1 - static_cast<float>(corner) - part);
            const Vec2 direction{std::cos(angle), std::sin(angle)};
            // A sharp corner moves diagonally by the full width on both axes.
            const Vec2 outward = steps ? direction : direction * std::numbers::sqrt2_v<float>;
            visit(EdgePoint{centers[corner] + Vec2{direction.x * rx, direction.y * ry}, outward});
        }
}

Color mix(const Shade& shade, const Rect& rect, float y) {
    // 0 at the upper edge and 1 at the lower. The clamp is for the soft rim, which lies partly
    // outside the rectangle.
    const float down = rect.h > 0 ? std::clamp((rect.y + rect.h - y) / rect.h, 0.f, 1.f) : 0;
    const auto between = [down](float a, float b) { return a + (b - a) * down; };
    return {between(shade.top.r, shade.bottom.r), between(shade.top.g, shade.bottom.g),
            between(shade.top.b, shade.bottom.b), between(shade.top.a, shade.bottom.a)};
}

/// A line through these points with a soft edge and nearly round ends.
void addStroke(Mesh& mesh, const std::vector<Vec2>& points, const Color& color, float width, float soft) {
    // Keeps the red, green and blue of the line, so that the edge fades in alpha alone and not
    // towards another colour.
    Color clear = color;
    clear.a = 0;
    // Width 2.5 with soft 1 is solid up to 0.75 from the middle and gone at 1.75. When `soft`
    // exceeds `width`, no solid part is left.
    const float half = std::max(width - soft, 0.f) / 2, reach = (width + soft) / 2;
    const int first = static_cast<int>(mesh.vertices.size());
    const auto addSection = [&](Vec2 place, Vec2 side, const Color& middle) {
        mesh.vertices.push_back({place + side * reach, clear, {}});
        mesh.vertices.push_back({place + side * half, middle, {}});
        mesh.vertices.push_back({place - side * half, middle, {}});
        mesh.vertices.push_back({place - side * reach, clear, {}});
    };
    for (std::size_t i = 0; i < points.size(); ++i) {
        // From the point before to the point after, so that a section at a bend stands across the
        // mean direction and both sides stay joined.
        const Vec2 along = points[std::min(i + 1, points.size() - 1)] - points[i > 0 ? i - 1 : 0];
        // The lower bound avoids a division by zero when the points coincide.
        const Vec2 forward = along * (1 / std::max(along.length(), 1e-4f)), side{-forward.y, forward.x};
        if (i == 0) addSection(points[i] - forward * reach, side, clear);
        // The solid part is longer by `half` at both ends, and the clear sections at `reach` let
        // it fade lengthwise too.
        const float longer = i == 0 ? -half : i + 1 == points.size() ? half : 0;
        addSection(points[i] + forward * longer, side, color);
        if (i + 1 == points.size()) addSection(points[i] + forward * reach, side, clear);
    }
    const int sections = (static_cast<int>(mesh.vertices.size()) - first) / 4;
    for (int section = 0; section + 1 < sections; ++section)
        for (int strip = 0; strip < 3; ++strip) {
            // Neighbours a and b lie in one section, c and d at the same places in the next. The
            // three strips are fade, solid and fade.
            const int a = first + 4 * section + strip, b = a + 1, c = a + 4, d = a + 5;
            mesh.indices.insert(mesh.indices.end(), {a, b, d, a, d, c});
        }
}

}  // namespace

void addOutline(std::vector<Vec2>& outline, const Rect& rect, float radius) {
    walkEdge(rect, radius, [&](const EdgePoint& point) { outline.push_back(point.place); });
}

void addRoundRect(Mesh& mesh, const Rect& rect, float radius, const Shade& shade, float soft) {
    if (rect.empty()) return;
    // A fan around the center fills the shape, which works because it is convex. The center comes
    // first, then inner and outer vertices by turns.
    const int center = static_cast<int>(mesh.vertices.size());
    const auto add = [&](Vec2 place, float alpha) {
        Color color = mix(shade, rect, place.y);
        color.a *= alpha;
        mesh.vertices.push_back({place, color, {}});
    };
    add(rect.center(), 1);
    walkEdge(rect, radius, [&](const EdgePoint& point) {
        add(point.place - point.outward * (soft / 2), 1);
        add(point.place + point.outward * (soft / 2), 0);
    });
    const int count = (static_cast<int>(mesh.vertices.size()) - center - 1) / 2;
    for (int i = 0; i < count; ++i) {
        const int inner = center + 1 + 2 * i, outer = inner + 1;
        // The remainder leads from the last point back to the first and closes the ring.
        const int nextInner = center + 1 + 2 * ((i + 1) % count), nextOuter = nextInner + 1;
        mesh.indices.insert(mesh.indices.end(), {center, inner, nextInner});
        // Without softness the inner and outer vertices coincide, so the rim needs no triangles.
        if (soft > 0) mesh.indices.insert(mesh.indices.end(), {inner, outer, nextOuter, inner, nextOuter, nextInner});
    }
}

void addStitches(Mesh& mesh, const Rect& rect, float radius, const Color& color, const Stitches& stitches, float soft) {
    std::vector<Vec2> outline, stitch;
    addOutline(outline, rect, radius);
    const auto finish = [&] {
        if (stitch.size() > 1) addStroke(mesh, stitch, color, stitches.width, soft);
        stitch.clear();
    };

    // Walks the edge, sewing and leaving out by turns; a stitch bends at the corner points that it passes.
    const float period = stitches.dash + stitches.gap;
    // How far the walk is into the current dash and gap. It is carried from one edge piece to the
    // next, so the pattern runs on around corners.
    float phase = 0;
    for (std::size_t i = 0; i < outline.size(); ++i) {
        const Vec2 from = outline[i], to = outline[(i + 1) % outline.size()];
        const float length = (to - from).length();
        float here = 0;
        // Pieces without length are skipped here, which also keeps `at` from dividing by zero.
        while (here < length) {
            const bool sewing = phase < stitches.dash;
            // Goes to the end of the dash or gap, or of this piece. With dash 8 and phase 5, a
            // long piece is sewn for 3 more units, then left out for the gap.
            const float next = std::min(here + (sewing ? stitches.dash : period) - phase, length);
            const auto at = [&](float distance) { return from + (to - from) * (distance / length); };
            if (sewing && stitch.empty()) stitch.push_back(at(here));
            if (sewing) stitch.push_back(at(next));
            phase += next - here;
            // A rest that rounding left would never end.
            if (phase > (sewing ? stitches.dash : period) - .01f) {
                finish();
                phase = sewing ? stitches.dash : 0;
            }
            here = next;
        }
    }
    // A stitch still open when the walk is back at its start ends there.
    finish();
}

}  // namespace engine
