#pragma once

#include <vector>

#include "engine/base/geometry.h"
#include "engine/drawing/painter.h"

namespace engine {

/// Triangles that are worked out once and drawn often.
struct Mesh {
    std::vector<Vertex> vertices;
    std::vector<int> indices;
};

/// A colour that runs from the top of a shape to its bottom.
struct Shade {
    Color top, bottom;
};

/// A rectangle with round corners. Its edge fades over `soft` units, half inside and half outside. Radii that do not
/// fit are cut per axis, so a wide bar gets longer than high corners.
void addRoundRect(Mesh& mesh, const Rect& rect, float radius, const Shade& shade, float soft);

/// A dashed line along the edge of a round rectangle.
struct Stitches {
    float dash = 8, gap = 6, width = 2.5f;
};
void addStitches(Mesh& mesh, const Rect& rect, float radius, const Color& color, const Stitches& stitches, float soft);

/// The corner points of a round rectangle, clockwise from the left end of its upper edge.
void addOutline(std::vector<Vec2>& outline, const Rect& rect, float radius);

}  // namespace engine
