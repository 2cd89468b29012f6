/*
 * Cuts triangles against a stack of convex outlines, working wholly in pixels. Each outline
 * becomes a set of edges with outward normals, so that a signed distance tells inside (negative)
 * from outside. A box test can settle a whole mesh at once; otherwise each triangle passes through
 * the shapes in turn, and what one leaves is the input of the next. The working buffers are
 * members that every cut overwrites, so one clipper serves one cut at a time.
 */
#include "engine/drawing/clipper.h"

#include <algorithm>

namespace engine {
namespace {

float mix(float a, float b, float part) {
    return a + (b - a) * part;
}

// Right only for convex polygons: five corners give the triangles 0-1-2, 0-2-3 and 0-3-4. Fewer
// than three give none.
void addFan(const std::vector<Vertex>& polygon, std::vector<Vertex>& triangles) {
    for (std::size_t i = 2; i < polygon.size(); ++i)
        triangles.insert(triangles.end(), {polygon[0], polygon[i - 1], polygon[i]});
}

}  // namespace

Vertex between(const Vertex& a, const Vertex& b, float part) {
    return {{mix(a.position.x, b.position.x, part), mix(a.position.y, b.position.y, part)},
            {mix(a.color.r, b.color.r, part), mix(a.color.g, b.color.g, part), mix(a.color.b, b.color.b, part),
             mix(a.color.a, b.color.a, part)},
            {mix(a.uv.x, b.uv.x, part), mix(a.uv.y, b.uv.y, part)}};
}

void Clipper::push(std::span<const Vec2> outline, bool soft) {
    // A popped shape stays in the vector and is reused with its edges' memory, so every field must
    // be set anew here. The outline must have at least one point.
    if (depth_ == shapes_.size()) shapes_.emplace_back();
    Shape& shape = shapes_[depth_++];
    shape.edges.clear();
    shape.low = shape.high = outline.front();
    shape.soft = soft;
    float area = 0;
    for (std::size_t i = 0; i < outline.size(); ++i) {
        const Vec2 a = outline[i], b = outline[(i + 1) % outline.size()];
        area += a.x * b.y - b.x * a.y;
        shape.low = {std::min(shape.low.x, a.x), std::min(shape.low.y, a.y)};
        shape.high = {std::max(shape.high.x, a.x), std::max(shape.high.y, a.y)};
    }
    // The sign of the area tells the direction round, so normals point outward either way. The
    // square (0,0), (2,0), (2,2), (0,2) sums to 8, and its first side gets the normal (0,-1).
    const float side = area > 0 ? 1.f : -1.f;
    for (std::size_t i = 0; i < outline.size(); ++i) {
        const Vec2 a = outline[i], along = outline[(i + 1) % outline.size()] - a;
        const float length = along.length();
        // Points that coincide have no direction, and their length would divide by zero.
        if (length > 1e-4f) shape.edges.push_back({a, {side * along.y / length, -side * along.x / length}});
    }
}

Clipper::Fate Clipper::fateOf(Vec2 low, Vec2 high) const {
    Fate fate = Fate::Whole;
    // The search goes on after a Cut, since a later shape may still miss the box altogether.
    // Without shapes everything is whole.
    for (const Shape& shape : shapes()) {
        if (shape.misses(low, high)) return Fate::Gone;
        for (const Edge& edge : shape.edges) {
            // The corner that lies farthest out decides.
            const Vec2 corner{edge.normal.x > 0 ? high.x : low.x, edge.normal.y > 0 ? high.y : low.y};
            if (edge.distance(corner) > -shape.margin()) fate = Fate::Cut;
        }
    }
    return fate;
}

void Clipper::cut(const Vertex (&triangle)[3], std::vector<Vertex>& left) {
    before_.assign(std::begin(triangle), std::end(triangle));
    for (const Shape& shape : shapes()) {
        after_.clear();
        for (std::size_t i = 0; i + 2 < before_.size(); i += 3) cutTo(shape, std::span(before_).subspan(i, 3), after_);
        std::swap(before_, after_);
    }
    left.insert(left.end(), before_.begin(), before_.end());
}

void Clipper::cutTo(const Shape& shape, std::span<const Vertex> triangle, std::vector<Vertex>& left) {
    const Vec2 a = triangle[0].position, b = triangle[1].position, c = triangle[2].position;
    const float margin = shape.margin();
    if (shape.misses({std::min({a.x, b.x, c.x}), std::min({a.y, b.y, c.y})},
                     {std::max({a.x, b.x, c.x}), std::max({a.y, b.y, c.y})}))
        return;
    // Inside a convex shape as soon as all three corners are; a soft shape also demands half a
    // pixel of distance, where the fading begins.
    const bool whole = std::all_of(shape.edges.begin(), shape.edges.end(), [&](const Edge& edge) {
        return std::max({edge.distance(a), edge.distance(b), edge.distance(c)}) <= -margin;
    });
    if (whole) {
        left.insert(left.end(), triangle.begin(), triangle.end());
        return;
    }

    polygon_.assign(triangle.begin(), triangle.end());
    for (const Edge& edge : shape.edges) cutBy(edge, -margin, polygon_, scratch_);
    addFan(polygon_, left);
    if (!shape.soft) return;

    // The fading rim: for each edge the strip in front of it, up to the lines that halve the corners.
    for (std::size_t i = 0; i < shape.edges.size(); ++i) {
        const Edge& edge = shape.edges[i];
        const Edge& previous = shape.edges[(i + shape.edges.size() - 1) % shape.edges.size()];
        const Edge& next = shape.edges[(i + 1) % shape.edges.size()];
        polygon_.assign(triangle.begin(), triangle.end());
        cutBy(edge, margin, polygon_, scratch_);
        cutBy({edge.point, edge.normal * -1}, margin, polygon_, scratch_);
        // Measured from the shared corner, this keeps the points that are no farther out from this
        // edge than from its neighbour. Neighbouring strips thus meet without overlapping, which
        // would blend the rim twice.
        cutBy({edge.point, previous.normal - edge.normal}, 0, polygon_, scratch_);
        cutBy({next.point, next.normal - edge.normal}, 0, polygon_, scratch_);
        // Half a pixel inside gives 1, the edge itself .5, half a pixel outside 0, so the strip
        // joins the solid core without a step.
        for (Vertex& vertex : polygon_) vertex.color.a *= std::clamp(.5f - edge.distance(vertex.position), 0.f, 1.f);
        addFan(polygon_, left);
    }
}

/// Keeps the part of the polygon whose distance from the edge is at most `offset`.
void Clipper::cutBy(const Edge& edge, float offset, Polygon& polygon, Polygon& scratch) {
    scratch.clear();
    for (std::size_t i = 0; i < polygon.size(); ++i) {
        const Vertex &from = polygon[i], &to = polygon[(i + 1) % polygon.size()];
        // With -1 here and 3 there, the new point lies at -1 / (-1 - 3) = .25 of the way. A corner
        // exactly on the line is kept and adds no second point.
        const float here = edge.distance(from.position) - offset, there = edge.distance(to.position) - offset;
        if (here <= 0) scratch.push_back(from);
        // Always from within: triangles that share this side are cut at the very same point, so no gap shows.
        if (here < 0 && there > 0) scratch.push_back(between(from, to, here / (here - there)));
        if (here > 0 && there < 0) scratch.push_back(between(to, from, there / (there - here)));
    }
    std::swap(polygon, scratch);
    if (polygon.size() < 3) polygon.clear();
}

}  // namespace engine
