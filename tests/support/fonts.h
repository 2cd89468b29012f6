#pragma once

#include <fstream>
#include <sstream>

#include "engine/drawing/font_set.h"

/// `as` is the name under which the game has it, when that is another one.
inline void addFont(const std::string& name, const std::string& as = "") {
    std::ifstream file("/usr/share/fonts/truetype/" + name, std::ios::binary);
    std::stringstream bytes;
    bytes << file.rdbuf();
    engine::FontSet::instance().add(as.empty() ? name.substr(name.find('/') + 1) : as,
                                    std::make_shared<std::string>(bytes.str()));
}

/// The fonts that the game brings along, for tests that measure or draw texts.
inline void loadFonts() {
    if (!engine::FontSet::instance().empty()) return;
    for (const std::string name : {"quicksand/Quicksand-Bold.ttf", "noto/NotoSansThai-Bold.ttf",
                                   "noto/NotoSansArabic-Bold.ttf", "droid/DroidSansFallbackFull.ttf"})
        addFont(name);
}
