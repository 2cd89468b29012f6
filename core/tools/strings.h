#pragma once

#include <charconv>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// Without spaces, tabs and line ends at both ends.
std::string trimmed(const std::string& text);
/// The pieces between the separators, empty ones too; always at least one.
std::vector<std::string> split(std::string_view text, char separator);
/// For names in code and files: only A to Z change.
std::string lowerCase(std::string text);

/// The number that the text is; none when it holds anything else, or a number that does not fit.
template <class Number>
std::optional<Number> toNumber(std::string_view text) {
    Number number{};
    const char* const end = text.data() + text.size();
    const auto [stop, error] = std::from_chars(text.data(), end, number);
    return error == std::errc() && stop == end ? std::optional(number) : std::nullopt;
}
