#pragma once

#include <fstream>
#include <sstream>

#include "engine/drawing/font_set.h"

/// The fonts that the game brings along, for tests that measure or draw texts.
inline void loadFonts() {
    engine::FontSet& fonts = engine::FontSet::instance();
    if (!fonts.empty()) return;
    for (const std::string name : {"quicksand/Quicksand-Bold.ttf", "noto/NotoSansThai-Bold.ttf",
                                   "noto/NotoSansArabic-Bold.ttf", "droid/DroidSansFallbackFull.ttf"}) {
        std::ifstream file("/usr/share/fonts/truetype/" + name, std::ios::binary);
        std::stringstream bytes;
        bytes << file.rdbuf();
        fonts.add(name.substr(name.find('/') + 1), std::make_shared<std::string>(bytes.str()));
    }
}
