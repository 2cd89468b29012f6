/*
 * Turns a frame into the bytes of the connection and back. A frame for sending serializes its
 * message when it is built, and encode() later puts the header in front. For what arrives,
 * cutFrom() finds the end of the first frame, and the constructor from bytes then reads the fields
 * in the order in which encode() writes them, all but the length. A change to the header therefore
 * has to be made in both of them and in headSize.
 */
#include "net/socket/socket_packger.h"

#include <google/protobuf/message.h>

#include <limits>
#include <stdexcept>

#include "core/tools/loger.h"
#include "net/socket/cmd_to_proto.h"
#include "net/socket/session_link.h"

namespace {

// Highest byte first: a two-byte 300 is shifted by 8 and by 0 and gives the bytes 1 and 44.
template <class Number>
void put(std::string& bytes, Number number) {
    for (int shift = 8 * (sizeof(Number) - 1); shift >= 0; shift -= 8) bytes += static_cast<char>(number >> shift);
}

/// Takes a number off the front.
template <class Number>
Number take(std::string_view& bytes) {
    if (bytes.size() < sizeof(Number)) throw std::invalid_argument("a frame ends inside its header");
    Number number = 0;
    // Without the cast to an unsigned byte, a negative char would overwrite the higher bytes with
    // ones.
    for (std::size_t i = 0; i < sizeof(Number); i++)
        number = static_cast<Number>(number << 8 | static_cast<std::uint8_t>(bytes[i]));
    bytes.remove_prefix(sizeof(Number));
    return number;
}

}  // namespace

// `message` is declared before `proto`, so it is encoded while `sent` still holds the object. The
// other order would encode null.
SocketPackger::SocketPackger(std::uint32_t cmd, std::shared_ptr<Message> sent)
    : command(cmd), message(encodeMsg(sent.get())), proto(std::move(sent)) {
    if (message.size() + headSize > std::numeric_limits<std::uint16_t>::max())
        throw std::overflow_error("a message of " + std::to_string(message.size()) + " bytes does not fit a frame");
    pkgLen = static_cast<std::uint16_t>(message.size() + headSize);
    uid = static_cast<std::uint64_t>(SessionLink::instance().user.uid);
    // After the length check, so a refused message uses up no number.
    seq = SEQ++;
}

SocketPackger::SocketPackger(std::string_view bytes) {
    headLen = take<std::uint8_t>(bytes);
    version = take<std::uint8_t>(bytes);
    command = take<std::uint32_t>(bytes);
    uid = take<std::uint64_t>(bytes);
    seq = take<std::uint32_t>(bytes);
    message = bytes;
    // A length of 50 leaves 48 bytes here, 18 of them header; 30 of message and a headLen of 20
    // make 50 again.
    pkgLen = static_cast<std::uint16_t>(message.size() + headLen);
    proto = CmdToProto::CreateProto(command, message);
}

std::string SocketPackger::encode() const {
    std::string bytes;
    bytes.reserve(pkgLen);
    put(bytes, pkgLen);
    put(bytes, headLen);
    put(bytes, version);
    put(bytes, command);
    put(bytes, uid);
    put(bytes, seq);
    return bytes += message;
}

std::optional<std::string_view> SocketPackger::cutFrom(std::string_view& received) {
    if (received.size() <= lengthSize) return std::nullopt;
    std::string_view rest = received;
    const std::size_t length = take<std::uint16_t>(rest);
    // Must come before the subtraction below, which would wrap around for a length of 0 or 1.
    if (length < headSize) throw std::invalid_argument("a frame shorter than its header");
    if (received.size() < length) return std::nullopt;
    // Only a whole frame is taken off; an incomplete one stays untouched for the next call. The
    // result points into the caller's bytes.
    received.remove_prefix(length);
    return rest.substr(0, length - lengthSize);
}

std::string SocketPackger::encodeMsg(const Message* message) {
    return message ? message->SerializeAsString() : std::string();
}

std::string SocketPackger::toString() const {
    const std::string text = "pkgLen:" + std::to_string(pkgLen) + ", headLen" + std::to_string(headLen) + ", version" +
                             std::to_string(version) + ", cmd:" + std::to_string(command) +
                             ", uid:" + std::to_string(uid) + ", seq:" + std::to_string(seq);
    Loger::Debug(text);
    return text;
}

std::string SocketPackger::commandName() const {
    return isGame ? CmdToProto::nameOf<GameCommon::Match3SEL>(command) : CmdToProto::nameOf<Common::Cmd>(command);
}
