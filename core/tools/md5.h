#pragma once

#include <string>
#include <string_view>

/// Digests as 32 lower-case hexadecimal digits.
struct MD5 {
    /// Throws when the file cannot be read.
    static std::string Md5File(const std::string& path);
    static std::string Md5String(std::string_view data);
    // Texts are UTF-8 everywhere, so all ways to ask for a text's digest are one.
    static std::string HashToMD5Hex(std::string_view s) { return Md5String(s); }
    static std::string Md5Utf8String(std::string_view s) { return Md5String(s); }
};
