/*
 * Converts between bytes and their hexadecimal writing. Reading strips separators and then takes
 * the digits two by two; writing first encodes the text through ICU and then prints byte after
 * byte.
 */
#include "core/tools/util_hex.h"

#include <fmt/format.h>
#include <unicode/ucnv.h>
#include <unicode/unistr.h>

#include <charconv>
#include <memory>
#include <stdexcept>
#include <string_view>
#include <vector>

std::string Util_Hex::UnHex(std::string hex) {
    std::erase_if(hex, [](char letter) { return std::string_view(",\n\\ ").find(letter) != std::string_view::npos; });
    if (hex.size() % 2) throw std::invalid_argument("hex is not a valid number!");
    std::string bytes;
    for (const char* pair = hex.data(); pair != hex.data() + hex.size(); pair += 2) {
        unsigned char byte = 0;
        // With "1g" the parser succeeds but stops after one digit, so the end pointer is compared,
        // not only the error.
        if (std::from_chars(pair, pair + 2, byte, 16).ptr != pair + 2)
            throw std::invalid_argument("hex is not a valid hex number!");
        bytes += static_cast<char>(byte);
    }
    return bytes;
}

std::string Util_Hex::ToHex(const std::string& s, const std::string& charset, bool fenge) {
    icu::UnicodeString text = icu::UnicodeString::fromUTF8(s);
    // Length is counted in UTF-16 units here, not in bytes of the UTF-8 input.
    if (text.length() % 2) text.append(u' ');
    UErrorCode error = U_ZERO_ERROR;
    const std::unique_ptr<UConverter, void (*)(UConverter*)> encoding(ucnv_open(charset.c_str(), &error), ucnv_close);
    if (U_FAILURE(error)) throw std::invalid_argument("there is no encoding " + charset);
    // Room for four bytes per unit; the buffer is cut to the real count after the conversion.
    std::vector<char> bytes(static_cast<std::size_t>(UCNV_GET_MAX_BYTES_FOR_STRING(text.length(), 4)));
    const int count = text.extract(bytes.data(), static_cast<int>(bytes.size()), encoding.get(), error);
    bytes.resize(static_cast<std::size_t>(count));
    std::string hex;
    for (const char byte : bytes)
        hex += fmt::format("{}{:x}", fenge && !hex.empty() ? "," : "", static_cast<unsigned char>(byte));
    return hex;
}
