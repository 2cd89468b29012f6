#pragma once

#include <cstdint>
#include <optional>
#include <string>

namespace localserver {

/// What travels on the game server's socket: a header of 20 bytes, biggest byte first, and an encoded message.
struct Frame {
    static constexpr size_t head_size = 20;
    static constexpr size_t longest = 65535;

    std::uint32_t command = 0;
    std::uint64_t uid = 0;
    std::uint32_t seq = 0;
    std::string body;

    /// Throws when the body is too long for a frame.
    std::string bytes() const;

    /// Cuts the first frame off `received`; none when it is not complete yet. Throws when it can never become one.
    static std::optional<Frame> cutFrom(std::string& received);
};

}  // namespace localserver
