#pragma once

#include <cmath>
#include <string_view>

#include "engine/base/geometry.h"

struct Util_Color {
    /// "fffd95" or, with alpha, "fffd9580"; what is no colour is opaque white.
    static engine::Color nColor(std::string_view hex);
    // Single channels, from 0 to 255.
    static int colorR(std::string_view hex) { return channel(nColor(hex).r); }
    static int colorG(std::string_view hex) { return channel(nColor(hex).g); }
    static int colorB(std::string_view hex) { return channel(nColor(hex).b); }
    static int colorA(std::string_view hex) { return channel(nColor(hex).a); }

  private:
    static int channel(float share) { return static_cast<int>(std::lround(share * 255)); }
};
