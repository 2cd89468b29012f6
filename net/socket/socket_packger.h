#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "protocol/common/common.pb.h"

/// One frame of the game-server connection: a header of 20 bytes, numbers in network order, then an encoded message.
struct SocketPackger {
    using Message = google::protobuf::Message;
    static constexpr std::size_t headSize = 20, lengthSize = 2;

    /// Of the next frame built for sending; never starts again.
    static inline std::uint32_t SEQ = 0;

    /// One to be filled in; may be used on any thread.
    SocketPackger() = default;
    /// A frame for sending. Throws std::overflow_error when the message is too long for one.
    SocketPackger(std::uint32_t cmd, std::shared_ptr<Message> message);
    /// A received frame, without the two bytes of its length. Throws when it is none.
    explicit SocketPackger(std::string_view bytes);

    std::string encode() const;
    /// Takes the first whole frame off what was received, without the two bytes of its length; none while it is not all
    /// there. Throws when it can never be one.
    static std::optional<std::string_view> cutFrom(std::string_view& received);
    static std::string encodeMsg(const Message* message);
    /// The header, which it logs too.
    std::string toString() const;
    /// The command's name, or its number when it has none.
    std::string commandName() const;

    std::uint16_t pkgLen = 0;
    std::uint8_t headLen = headSize, version = 1;
    std::uint32_t command = 0;
    std::uint64_t uid = 0;
    std::uint32_t seq = 0;
    std::string message;
    /// Must not change while the frame waits to be sent.
    std::shared_ptr<Message> proto;
    /// The command is one of a running match, not the connection's own.
    bool isGame = false;
};

using Frames = std::deque<SocketPackger>;
