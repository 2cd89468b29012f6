#pragma once

#include <cstdint>

/// The same number with its bytes in the other order.
struct Endian {
    static constexpr std::uint16_t SwapUInt16(std::uint16_t value) { return __builtin_bswap16(value); }
    static constexpr std::uint32_t SwapUInt32(std::uint32_t value) { return __builtin_bswap32(value); }
    static constexpr std::uint64_t SwapUInt64(std::uint64_t value) { return __builtin_bswap64(value); }
};
