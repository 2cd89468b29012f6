/*
 * Writes bytes as lowercase hex, two digits each, the high half first.
 */
#pragma once

#include <string>
#include <string_view>

namespace localserver {

inline std::string hexOf(std::string_view bytes) {
    static constexpr char digits[] = "0123456789abcdef";
    std::string text;
    for (const char byte : bytes) {
        // Without the cast, 0xAB could be a negative char and index before the table.
        text += digits[static_cast<unsigned char>(byte) >> 4];
        text += digits[byte & 15];
    }
    return text;
}

}  // namespace localserver
