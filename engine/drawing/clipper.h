#pragma once

#include <span>
#include <vector>

#include "engine/drawing/painter.h"

namespace engine {

/// The point of the straight line from `a` to `b` at `part` of its length.
Vertex between(const Vertex& a, const Vertex& b, float part);

/// Cuts triangles to convex shapes, one within the other. Round shapes get an edge that fades over one pixel.
class Clipper {
  public:
    /// Corner points in pixels, in either direction round.
    void push(std::span<const Vec2> outline, bool soft);
    void pop() { --depth_; }
    void clear() { depth_ = 0; }

    /// What becomes of everything between two corners.
    enum class Fate { Whole, Cut, Gone };
    Fate fateOf(Vec2 low, Vec2 high) const;

    /// Appends what is left of a triangle, as triangles: three vertices each.
    void cut(const Vertex (&triangle)[3], std::vector<Vertex>& left);

  private:
    /// Points on the side to which the normal points are outside.
    struct Edge {
        Vec2 point, normal;
        float distance(Vec2 p) const { return (p.x - point.x) * normal.x + (p.y - point.y) * normal.y; }
    };
    struct Shape {
        std::vector<Edge> edges;
        Vec2 low, high;
        bool soft = false;
        /// How far the fading edge reaches to both sides.
        float margin() const { return soft ? .5f : 0; }
        bool misses(Vec2 from, Vec2 to) const {
            return to.x <= low.x - margin() || from.x >= high.x + margin() || to.y <= low.y - margin() ||
                   from.y >= high.y + margin();
        }
    };
    using Polygon = std::vector<Vertex>;

    static void cutBy(const Edge& edge, float offset, Polygon& polygon, Polygon& scratch);
    void cutTo(const Shape& shape, std::span<const Vertex> triangle, std::vector<Vertex>& left);

    std::span<const Shape> shapes() const { return {shapes_.data(), depth_}; }

    /// Those beyond the depth are kept for the next frame.
    std::vector<Shape> shapes_;
    std::size_t depth_ = 0;
    Polygon polygon_, scratch_;
    std::vector<Vertex> before_, after_;
};

}  // namespace engine
