#pragma once

#include <span>
#include <vector>

#include "engine/painter.h"

namespace engine {

/// Cuts triangles to convex shapes, one within the other. Round shapes get an edge that fades over one pixel.
class Clipper {
  public:
    /// Corner points in pixels, in either direction round.
    void push(std::vector<Vec2> outline, bool soft);
    void pop() { shapes_.pop_back(); }
    void clear() { shapes_.clear(); }
    bool empty() const { return shapes_.empty(); }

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
        bool soft;
    };
    using Polygon = std::vector<Vertex>;

    static void cutBy(const Edge& edge, float offset, Polygon& polygon, Polygon& scratch);
    void cutTo(const Shape& shape, std::span<const Vertex> triangle, std::vector<Vertex>& left);

    std::vector<Shape> shapes_;
    Polygon polygon_, scratch_;
    std::vector<Vertex> before_, after_;
};

}  // namespace engine
