#pragma once

#include <string_view>

#include "engine/geometry.h"

struct Util_Color {
    /// "fffd95" or, with alpha, "fffd9580"; anything else is opaque white.
    static engine::Color nColor(std::string_view hex);
};
