/*
 * Turns six or eight hexadecimal digits into a colour. Seven digits count as six, and what follows
 * the eighth is ignored.
 */
#include "core/tools/util_color.h"

#include <charconv>

engine::Color Util_Color::nColor(std::string_view hex) {
    if (hex.size() < 6) return {};
    hex = hex.substr(0, hex.size() < 8 ? 6 : 8);
    std::uint32_t digits = 0;
    const char* const end = hex.data() + hex.size();
    // The parser stops at the first letter that is no digit, so "ffxd95" leaves `stop` short of
    // `end`.
    const auto [stop, error] = std::from_chars(hex.data(), end, digits, 16);
    if (error != std::errc() || stop != end) return {};
    if (hex.size() == 8) return engine::Color::hex(digits >> 8, static_cast<float>(digits & 255) / 255.f);
    return engine::Color::hex(digits);
}
