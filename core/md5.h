#pragma once

#include <string>
#include <string_view>

/// Digests as 32 lower-case hexadecimal digits.
struct MD5 {
    /// Throws when the file cannot be read.
    static std::string Md5File(const std::string& path);
    static std::string Md5String(std::string_view data);
};
