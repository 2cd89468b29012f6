#pragma once

#include <algorithm>
#include <cstdint>
#include <limits>

/// A number from outside, or a sum of some, in the width that the client keeps: whatever is beyond an int stays at its
/// end.
constexpr int kept(std::int64_t number) {
    return static_cast<int>(
        std::clamp<std::int64_t>(number, std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
}
constexpr int keptSum(int number, int more) {
    return kept(std::int64_t{number} + more);
}
