#pragma once

#include "engine/drawing/shape_mesh.h"
#include "engine/elements/image.h"

namespace engine {

/// A plush cushion in its rectangle: shadow, lip, face, shine and stitches. `soft` is the width of one pixel.
Mesh makeBoxMesh(const Image::Box& box, const Rect& rect, float soft);

/// How much lower the face lies while the cushion is pressed.
float sunkBy(const Image::Box& box);

}  // namespace engine
