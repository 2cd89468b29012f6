/*
 * Decides whether a name has anything to see, by walking through its UTF-8 signs until one shows.
 */
#include "core/names/names.h"

#include <unicode/uchar.h>
#include <unicode/utf8.h>

#include <cstdint>

namespace {

bool shows(UChar32 sign) {
    constexpr UChar32 empty_braille = 0x2800;  // a letter by its kind, and yet nothing but a gap
    return sign != empty_braille && !u_isUWhiteSpace(sign) && !u_iscntrl(sign) &&
           !u_hasBinaryProperty(sign, UCHAR_DEFAULT_IGNORABLE_CODE_POINT);
}

}  // namespace

bool isBlank(std::string_view name) {
    const auto* bytes = reinterpret_cast<const std::uint8_t*>(name.data());
    const auto size = static_cast<int32_t>(name.size());
    for (int32_t at = 0; at < size;) {
        UChar32 sign;
        // Moves `at` past the whole sign, which may take several bytes. Malformed bytes give a
        // negative sign and count as nothing to see.
        U8_NEXT(bytes, at, size, sign);
        if (sign >= 0 && shows(sign)) return false;
    }
    return true;
}
