/*
 * Turns bracketed hexadecimal codes in a text back into emoji. withEmoji looks for the brackets,
 * characterOf decodes what is between them, and isWrittenAsCode decides which characters count, so
 * that both directions follow one rule.
 */
#include "core/content/emoji_codes.h"

#include <unicode/uchar.h>
#include <unicode/unistr.h>

#include <algorithm>
#include <charconv>
#include <cstdint>

#include "core/tools/strings.h"
#include "engine/base/characters.h"

namespace {

/// The character of a code like "2764_fe0f"; "" when it is none.
std::string characterOf(const std::string& code) {
    icu::UnicodeString units;
    for (const std::string& part : split(code, '_')) {
        std::uint32_t sign = 0;
        const char* end = part.data() + part.size();
        const auto [stopped, error] = std::from_chars(part.data(), end, sign, 16);
        // The whole part must be hexadecimal: "27zz" stops early and is refused. Halves of
        // surrogate pairs and values beyond Unicode are refused too, as they are no characters.
        if (error != std::errc() || stopped != end || sign > UCHAR_MAX_VALUE || U_IS_SURROGATE(sign)) return "";
        units.append(static_cast<UChar32>(sign));
    }
    std::string character;
    units.toUTF8String(character);
    const bool one = engine::characterStarts(character).size() == 2;
    // Keeps ordinary words intact: "[41]" is valid hexadecimal for "A", but "A" is never written
    // as a code, so the brackets stay.
    return one && isWrittenAsCode(character) ? character : "";
}

}  // namespace

bool isWrittenAsCode(const std::string& character) {
    const icu::UnicodeString units = icu::UnicodeString::fromUTF8(character);
    return std::any_of(units.getBuffer(), units.getBuffer() + units.length(),
                       [](char16_t unit) { return U16_IS_SURROGATE(unit) || (unit >= 0x2702 && unit <= 0x27B0); });
}

std::string withEmoji(const std::string& text) {
    std::string result;
    std::size_t done = 0;
    for (std::size_t open = text.find('['); open != std::string::npos; open = text.find('[', open + 1)) {
        const std::size_t close = text.find(']', open);
        if (close == std::string::npos) break;
        const std::string character = characterOf(text.substr(open + 1, close - open - 1));
        // `done` does not move, so the refused piece is copied later with the text around it. The
        // search goes on right behind this bracket, so in "[[1f600]" the second one still opens a
        // code.
        if (character.empty()) continue;
        result += text.substr(done, open - done) + character;
        done = close + 1;
    }
    return result + text.substr(done);
}
