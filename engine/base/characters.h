#pragma once

#include <cstddef>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

/// The same text without anything that a font could choke on: "?" for every byte that is no UTF-8, a space for every
/// control character but the line break. All other bytes keep their places.
std::string cleanText(std::string_view text);

/// Where the characters that people see begin, and at last the text's length. An accented letter, a Thai syllable with
/// its signs or a family of faces is one character.
std::vector<std::size_t> characterStarts(std::string_view text);

/// The places where a line may end, in order, and at last the text's length. Thai is broken between its words.
std::vector<std::size_t> lineBreaks(std::string_view text);

}  // namespace engine
