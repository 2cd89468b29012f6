#pragma once

#include <string>

/// Chats write emoji as codes, like "[1f600]". TextManaage::DealEmoji does so; this finds out for which characters, and
/// turns the codes back.
bool isWrittenAsCode(const std::string& character);
/// Any other word in brackets stays as it is.
std::string withEmoji(const std::string& text);
