#pragma once

#include <string>
#include <string_view>
#include <vector>

/// Without spaces, tabs and line ends at both ends.
std::string trimmed(const std::string& text);
/// The pieces between the separators, empty ones too; always at least one.
std::vector<std::string> split(std::string_view text, char separator);
/// For names in code and files: only A to Z change.
std::string lowerCase(std::string text);
