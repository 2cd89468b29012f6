/*
 * Reads hexadecimal text into bytes: separators go first, so that the remaining digits pair up
 * from the start.
 */
#include "core/util_hex.h"

#include <charconv>
#include <stdexcept>
#include <string_view>

std::string Util_Hex::UnHex(std::string hex) {
    std::erase_if(hex, [](char letter) { return std::string_view(",\n\\ ").find(letter) != std::string_view::npos; });
    if (hex.size() % 2) throw std::invalid_argument("hex is not a valid number!");
    std::string bytes;
    for (const char* pair = hex.data(); pair != hex.data() + hex.size(); pair += 2) {
        unsigned char byte = 0;
        // "1g" parses as 1 and stops early; only the end pointer shows that the pair was not used
        // up.
        if (std::from_chars(pair, pair + 2, byte, 16).ptr != pair + 2)
            throw std::invalid_argument("hex is not a valid hex number!");
        bytes += static_cast<char>(byte);
    }
    return bytes;
}
