#pragma once

#include <string_view>

namespace engine {

struct PictureSize {
    int width = 0, height = 0;
    /// Pixels for each unit of the canvas: twice as many when the file says that it is meant for twice 96 dots an inch.
    float density = 1;
};

/// Size of a PNG or JPEG file in pixels, read from its head without decoding it. Throws when it is neither.
PictureSize readPictureSize(std::string_view file);

}  // namespace engine
