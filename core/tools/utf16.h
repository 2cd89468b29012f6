#pragma once

#include <string>
#include <string_view>

/// Where lengths and positions are counted in UTF-16 units.
std::u16string toUtf16(std::string_view text);
std::string toUtf8(std::u16string_view text);
/// In small letters, each at the same place as before.
std::u16string lowerCase(std::u16string text);

struct ReplaceTextFunc {
    /// Replaces every occurrence of `find`, taken literally.
    static std::u16string ReplaceText(std::u16string text, std::u16string_view find, std::u16string_view replacement,
                                      bool caseSensitive);
};
