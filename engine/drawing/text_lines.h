#pragma once

#include <cstddef>
#include <string>
#include <vector>

namespace engine {

/// Letters of one font and one direction.
struct TextRun {
    std::string letters;
    /// The bytes of the whole text that it shows.
    std::size_t start = 0, end = 0;
    int font = 0;
    bool rightToLeft = false;
    /// From the line's left end; both are multiples of the font's size.
    float x = 0, width = 0;
};

/// One line, its runs from left to right.
struct TextLine {
    std::size_t start = 0, end = 0;
    bool rightToLeft = false;
    float width = 0;
    std::vector<TextRun> runs;
};

/// Breaks a clean text into lines no wider than `limit` font sizes, where that is possible. 0: only at its own breaks.
std::vector<TextLine> breakIntoLines(const std::string& text, float limit);

/// The left edge of the character that starts at a byte of this line, and how wide it is.
struct CharacterPlace {
    float x = 0, width = 0;
    bool rightToLeft = false;
    float cursor() const { return rightToLeft ? x + width : x; }
};
CharacterPlace placeInLine(const std::string& text, const TextLine& line, std::size_t at);

}  // namespace engine
