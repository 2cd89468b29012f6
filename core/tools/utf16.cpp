/*
 * Converts between UTF-8 and UTF-16 and replaces text, with or without regard to case. ReplaceText
 * searches in a lowered copy but cuts from the original, which works only because lowerCase never
 * changes the text's length.
 */
#include "core/tools/utf16.h"

#include <unicode/uchar.h>
#include <unicode/unistr.h>
#include <unicode/utf16.h>

std::u16string toUtf16(std::string_view text) {
    const icu::UnicodeString units = icu::UnicodeString::fromUTF8({text.data(), static_cast<int32_t>(text.size())});
    return {units.getBuffer(), static_cast<std::size_t>(units.length())};
}

std::string toUtf8(std::u16string_view text) {
    std::string bytes;
    icu::UnicodeString(text.data(), static_cast<int32_t>(text.size())).toUTF8String(bytes);
    return bytes;
}

std::u16string lowerCase(std::u16string text) {
    // It looks at the text itself, which keeps its length: one sign for one sign.
    const icu::UnicodeString letters(false, text.data(), static_cast<int32_t>(text.size()));
    for (int32_t at = 0; at < letters.length(); at = letters.moveIndex32(at, 1)) {
        const UChar32 letter = letters.char32At(at), small = u_tolower(letter);
        // A small letter that needs a different number of units is skipped, since writing it would
        // shift or overwrite what follows.
        if (U16_LENGTH(small) != U16_LENGTH(letter)) continue;
        auto place = static_cast<std::size_t>(at);
        U16_APPEND_UNSAFE(text, place, small);
    }
    return text;
}

std::u16string ReplaceTextFunc::ReplaceText(std::u16string text, std::u16string_view find,
                                            std::u16string_view replacement, bool caseSensitive) {
    const auto compared = [caseSensitive](std::u16string_view part) {
        return caseSensitive ? std::u16string(part) : lowerCase(std::u16string(part));
    };
    const std::u16string in = compared(text), wanted = compared(find);
    // An empty search text would match everywhere without moving on, and the loop below would not
    // end.
    if (wanted.empty() || in.find(wanted) == std::u16string::npos) return text;
    std::u16string result;
    std::size_t from = 0;
    // Matches do not overlap and replacements are not searched again. Ignoring case, "a" to "x" in
    // "aAbA" matches at 0, 1 and 3 and gives "xxbx".
    for (std::size_t at; (at = in.find(wanted, from)) != std::u16string::npos; from = at + wanted.size())
        result.append(text, from, at - from).append(replacement);
    return result.append(text, from);
}
