#pragma once

#include <string_view>

namespace engine {

struct PictureSize {
    int width = 0, height = 0;
};

/// Size of a PNG or JPEG file in pixels, read from its head without decoding it. Throws when it is neither.
PictureSize readPictureSize(std::string_view file);

}  // namespace engine
