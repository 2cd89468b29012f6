/*
 * Small text helpers that work byte by byte and do not depend on the locale.
 */
#include "core/tools/strings.h"

std::string trimmed(const std::string& text) {
    constexpr const char* blanks = " \t\n\v\f\r";
    const std::size_t first = text.find_first_not_of(blanks);
    return first == std::string::npos ? "" : text.substr(first, text.find_last_not_of(blanks) - first + 1);
}

std::vector<std::string> split(std::string_view text, char separator) {
    std::vector<std::string> pieces;
    // "a,,b" gives "a", "" and "b"; the rest after the last separator is added below, so empty
    // text gives one empty piece.
    for (std::size_t end; (end = text.find(separator)) != std::string_view::npos; text.remove_prefix(end + 1))
        pieces.emplace_back(text.substr(0, end));
    pieces.emplace_back(text);
    return pieces;
}

std::string lowerCase(std::string text) {
    // Bytes of multi-byte UTF-8 characters lie outside A to Z and stay as they are.
    for (char& letter : text)
        if (letter >= 'A' && letter <= 'Z') letter += 'a' - 'A';
    return text;
}
