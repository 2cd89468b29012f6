/*
 * Cleans text byte by byte and finds its character and line boundaries with ICU. The positions
 * found are byte offsets into the UTF-8 text, so callers can cut the string with them directly.
 */
#include "engine/base/characters.h"

#include <unicode/brkiter.h>
#include <unicode/utext.h>
#include <unicode/utf8.h>

#include <memory>
#include <stdexcept>

namespace engine {
namespace {

using Iterator = std::unique_ptr<icu::BreakIterator>;

// The root locale keeps breaks independent of the device's language. The iterator is owned before
// the status is checked, so nothing leaks when this throws.
Iterator open(icu::BreakIterator* (*create)(const icu::Locale&, UErrorCode&)) {
    UErrorCode status = U_ZERO_ERROR;
    Iterator iterator(create(icu::Locale::getRoot(), status));
    if (U_FAILURE(status)) throw std::runtime_error(std::string("no text breaks: ") + u_errorName(status));
    return iterator;
}

std::vector<std::size_t> boundaries(icu::BreakIterator& iterator, std::string_view text, bool withStart) {
    std::vector<std::size_t> found;
    UErrorCode status = U_ZERO_ERROR;
    UText bytes = UTEXT_INITIALIZER;
    utext_openUTF8(&bytes, text.data(), static_cast<int64_t>(text.size()), &status);
    iterator.setText(&bytes, status);
    if (U_SUCCESS(status)) {
        // next() moves on before it answers, so it never gives 0. For "ab" the characters give 0,
        // 1, 2; an empty text gives only 0, or nothing without the start.
        if (withStart) found.push_back(0);
        for (int32_t at = iterator.next(); at != icu::BreakIterator::DONE; at = iterator.next())
            found.push_back(static_cast<std::size_t>(at));
    }
    utext_close(&bytes);
    return found;
}

}  // namespace

std::string cleanText(std::string_view text) {
    std::string clean(text);
    const auto* bytes = reinterpret_cast<const uint8_t*>(text.data());
    const auto length = static_cast<int32_t>(text.size());
    for (int32_t at = 0; at < length;) {
        const int32_t start = at;
        UChar32 sign;
        // Moves `at` past one character or one malformed sequence, which gives a negative sign.
        // Each byte of the latter becomes its own "?", so "a\xFF" turns into "a?" and the length
        // stays.
        U8_NEXT(bytes, at, length, sign);
        if (sign < 0)
            for (int32_t i = start; i < at; ++i) clean[static_cast<std::size_t>(i)] = '?';
        else if ((sign < ' ' && sign != '\n') || sign == 0x7F)
            clean[static_cast<std::size_t>(start)] = ' ';
    }
    return clean;
}

std::vector<std::size_t> characterStarts(std::string_view text) {
    static const Iterator iterator = open(icu::BreakIterator::createCharacterInstance);
    return boundaries(*iterator, text, true);
}

std::vector<std::size_t> lineBreaks(std::string_view text) {
    static const Iterator iterator = open(icu::BreakIterator::createLineInstance);
    return boundaries(*iterator, text, false);
}

}  // namespace engine
