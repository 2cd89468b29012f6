#pragma once

#include <fstream>
#include <sstream>

#include "engine/drawing/font_set.h"

inline void addFont(const std::string& name) {
    std::ifstream file("/usr/share/fonts/truetype/" + name, std::ios::binary);
    std::stringstream bytes;
    bytes << file.rdbuf();
    engine::FontSet::instance().add(name.substr(name.find('/') + 1), std::make_shared<std::string>(bytes.str()));
}

/// The fonts that the game brings along, for tests that measure or draw texts.
inline void loadFonts() {
    if (!engine::FontSet::instance().empty()) return;
    for (const std::string name : {"quicksand/Quicksand-Bold.ttf", "noto/NotoSansThai-Bold.ttf",
                                   "noto/NotoSansArabic-Bold.ttf", "droid/DroidSansFallbackFull.ttf"})
        addFont(name);
}
