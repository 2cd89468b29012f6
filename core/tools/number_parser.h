#pragma once

#include <cstdint>
#include <string>

namespace nyFramework {

/// Numbers written as text, as in tables: a point for the decimals, else the way of the device's language. What is no
/// number, or does not fit the type, is 0 and an error line in the log.
struct ny_Parser {
    static double toDouble(const std::string& text);
    static float toFloat(const std::string& text);
    /// Fractions are cut off.
    static int toInt(const std::string& text);
    static std::int64_t toLong(const std::string& text);
};

}  // namespace nyFramework
