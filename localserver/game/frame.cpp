/*
 * Turns frames into bytes and back. The places are the same in both directions: size at 0, header
 * size at 2, version at 3, command at 4, uid at 8, seq at 16, body from 20 on. The size counts the
 * header too.
 */
#include "localserver/game/frame.h"

#include <stdexcept>

namespace localserver {
namespace {

constexpr char version = 1;

// 300 in two bytes becomes 1 and 44, as 300 = 1 * 256 + 44.
void put(std::string& bytes, std::uint64_t number, int size) {
    while (size-- > 0) bytes += static_cast<char>(number >> 8 * size);
}

std::uint64_t get(const std::string& bytes, size_t place, size_t size) {
    std::uint64_t number = 0;
    // Without the cast, a byte above 127 could be negative and would spoil the higher bits.
    for (size_t i = place; i < place + size; ++i) number = number << 8 | static_cast<unsigned char>(bytes.at(i));
    return number;
}

}  // namespace

std::string Frame::bytes() const {
    const size_t size = head_size + body.size();
    // The size field has two bytes, which leaves 65515 for the body.
    if (size > longest) throw std::length_error("a frame of " + std::to_string(size) + " bytes");
    std::string bytes;
    put(bytes, size, 2);
    put(bytes, head_size, 1);
    put(bytes, version, 1);
    put(bytes, command, 4);
    put(bytes, uid, 8);
    put(bytes, seq, 4);
    return bytes + body;
}

std::optional<Frame> Frame::cutFrom(std::string& received) {
    if (received.size() < 2) return std::nullopt;
    const size_t size = get(received, 0, 2);
    if (size < head_size) throw std::runtime_error("a frame of " + std::to_string(size) + " bytes");
    if (received.size() < size) return std::nullopt;
    Frame frame{.command = static_cast<std::uint32_t>(get(received, 4, 4)),
                .uid = get(received, 8, 8),
                .seq = static_cast<std::uint32_t>(get(received, 16, 4)),
                .body = received.substr(head_size, size - head_size)};
    received.erase(0, size);
    return frame;
}

}  // namespace localserver
