/*
 * Builds triangles for rounded rectangles with a vertical gradient and for dashed seams along the
 * same edge. Both rest on one walk around the rectangle that yields edge points and the direction
 * each faces: the fill sets a pair of vertices there, the seam joins the points to a closed
 * outline and cuts it into dashes. Edges are softened by letting alpha fall to zero across `soft`.
 * Everything is appended, with indices counted from the vertices already there, so one mesh can
 * take many shapes.
 */
#include "engine/shape_mesh.h"

#include <algorithm>
#include <numbers>

namespace engine {
namespace {

constexpr float QuarterTurn = std::numbers::pi_v<float> / 2;

struct EdgePoint {
    Vec2 place, outward;
};

/// Visits the edge clockwise from the left end of the upper one, with the direction in which it looks.
template <class Visit>
void walkEdge(const Rect& rect, float radius, Visit visit) {
    // Each axis is limited for itself: radius 30 on 100 by 40 gives rx 30 and ry 20, an elliptic
    // corner. Width and height must not be negative, as clamp needs its bounds in order.
    const float rx = std::clamp(radius, 0.f, rect.w / 2), ry = std::clamp(radius, 0.f, rect.h / 2);
    // Bigger corners get more pieces, from 4 up to 16: radius 12 gives 4 + 3 = 7. With 0 a corner
    // is a single point.
    const int steps = rx <= 0 || ry <= 0 ? 0 : std::clamp(static_cast<int>(std::max(rx, ry) / 3) + 3, 4, 16);
    const float left = rect.x + rx, right = rect.x + rect.w - rx, low = rect.y + ry, high = rect.y + rect.h - ry;
    const Vec2 centers[] = {{right, high}, {right, low}, {left, low}, {left, high}};
    for (int corner = 0; corner < 4; ++corner)
        for (int step = 0; step <= steps; ++step) {
            const float part = steps ? static_cast<float>(step) / static_cast<float>(steps) : .5f;
            // Corner 0, the upper right one, sweeps from 90 degrees down to 0, and each further
            // corner starts a quarter turn later. The straight sides need no points of their own;
            // they arise between neighbouring corners.
            const float angle = QuarterTurn * (1 - static_cast<float>(corner) - part);
            const Vec2 direction{std::cos(angle), std::sin(angle)};
            // A sharp corner moves diagonally by the full width on both axes.
            const Vec2 outward = steps ? direction : direction * std::numbers::sqrt2_v<float>;
            visit(EdgePoint{centers[corner] + Vec2{direction.x * rx, direction.y * ry}, outward});
        }
}

Color mix(const Shade& shade, const Rect& rect, float y) {
    // 0 at the upper edge and 1 at the lower: with y 10 and height 20, a point at 25 gives 0.25.
    // The clamp serves softened vertices, which lie outside the rectangle.
    const float down = rect.h > 0 ? std::clamp((rect.y + rect.h - y) / rect.h, 0.f, 1.f) : 0;
    const auto between = [down](float a, float b) { return a + (b - a) * down; };
    return {between(shade.top.r, shade.bottom.r), between(shade.top.g, shade.bottom.g),
            between(shade.top.b, shade.bottom.b), between(shade.top.a, shade.bottom.a)};
}

}  // namespace

void addOutline(std::vector<Vec2>& outline, const Rect& rect, float radius) {
    walkEdge(rect, radius, [&](const EdgePoint& point) { outline.push_back(point.place); });
}

void addRoundRect(Mesh& mesh, const Rect& rect, float radius, const Shade& shade, float soft) {
    if (rect.w <= 0 || rect.h <= 0) return;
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
    // Pairs around the center: a sharp rectangle adds 9 vertices, so this is (9 - 1) / 2 = 4.
    const int count = (static_cast<int>(mesh.vertices.size()) - center - 1) / 2;
    for (int i = 0; i < count; ++i) {
        const int inner = center + 1 + 2 * i, outer = inner + 1;
        // The modulo joins the last pair to the first and closes the ring.
        const int nextInner = center + 1 + 2 * ((i + 1) % count), nextOuter = nextInner + 1;
        mesh.indices.insert(mesh.indices.end(), {center, inner, nextInner});
        if (soft > 0) mesh.indices.insert(mesh.indices.end(), {inner, outer, nextOuter, inner, nextOuter, nextInner});
    }
}

void addStitches(Mesh& mesh, const Rect& rect, float radius, const Color& color, const Stitches& stitches, float soft) {
    std::vector<Vec2> outline;
    addOutline(outline, rect, radius);
    Color clear = color;
    clear.a = 0;
    // Width 6 with soft 2 gives a full core up to 2 from the middle line and a fade that ends at
    // 4. If `soft` exceeds the width, the core shrinks to a line.
    const float half = std::max(stitches.width - soft, 0.f) / 2, reach = (stitches.width + soft) / 2;
    const auto addStitch = [&](Vec2 from, Vec2 to) {
        const Vec2 along = to - from;
        const float length = along.length();
        if (length <= 0) return;
        // The ends are round: as long as a straight piece that reaches a little further.
        const Vec2 forward = along * (1 / length), side{-forward.y, forward.x};
        const Vec2 start = from - forward * (half * .8f), end = to + forward * (half * .8f);
        const int first = static_cast<int>(mesh.vertices.size());
        for (const Vec2 place : {start, end}) {
            mesh.vertices.push_back({place + side * reach, clear, {}});
            mesh.vertices.push_back({place + side * half, color, {}});
            mesh.vertices.push_back({place - side * half, color, {}});
            mesh.vertices.push_back({place - side * reach, clear, {}});
        }
        for (int strip = 0; strip < 3; ++strip) {
            // Each end has four vertices across, so c and d are a and b at the other end. The
            // outer strips fade, the middle one is solid.
            const int a = first + strip, b = a + 1, c = a + 4, d = a + 5;
            mesh.indices.insert(mesh.indices.end(), {a, b, d, a, d, c});
        }
    };

    // Walks the edge and sews from each dash's start to its end, bending at the corner points between.
    float walked = 0;
    const float period = stitches.dash + stitches.gap;
    for (std::size_t i = 0; i < outline.size(); ++i) {
        const Vec2 from = outline[i], to = outline[(i + 1) % outline.size()];
        const float length = (to - from).length();
        // An edge without length never gets here, as its loop does not run; so the division holds.
        const auto at = [&](float distance) { return from + (to - from) * (distance / length); };
        for (float here = 0; here < length;) {
            // `walked` carries the pattern across corners. With dash 10 and gap 5, a point 23
            // along has phase 8: still sewing, with 2 left.
            const float phase = std::fmod(walked + here, period);
            const bool sewing = phase < stitches.dash;
            const float left = (sewing ? stitches.dash : period) - phase;
            // The least step keeps the loop moving when rounding leaves almost nothing of a dash
            // or gap.
            const float next = std::min(here + std::max(left, .01f), length);
            if (sewing) addStitch(at(here), at(next));
            here = next;
        }
        walked += length;
    }
}

}  // namespace engine
