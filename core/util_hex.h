#pragma once

#include <string>

struct Util_Hex {
    /// The bytes of a text of hexadecimal pairs; commas, line feeds, backslashes and spaces between them don't count.
    /// Throws std::invalid_argument when it is none.
    static std::string UnHex(std::string hex);
};
