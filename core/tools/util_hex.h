#pragma once

#include <string>

struct Util_Hex {
    /// The bytes of a text of hexadecimal pairs; commas, line feeds, backslashes and spaces between them don't count.
    /// Throws std::invalid_argument when it is none.
    static std::string UnHex(std::string hex);
    /// The text's bytes in that encoding, without leading zeros; `fenge` puts commas between them. A text of odd length
    /// gets a space at its end. Throws std::invalid_argument when nobody knows the encoding.
    static std::string ToHex(const std::string& s, const std::string& charset, bool fenge);
};
