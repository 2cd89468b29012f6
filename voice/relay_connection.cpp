/*
 * Carries protobuf messages as length-prefixed frames over a TCP stream. `send` packs one message
 * into one frame, while `receive` collects bytes in `received_` and cuts whole frames from them,
 * so a message may arrive in pieces.
 */
#include "voice/relay_connection.h"

#include <array>
#include <limits>
#include <stdexcept>

#include "net/socket/socket_packger.h"

namespace voice {
namespace {

constexpr int LongestSilence = 9;  // seconds
// The 16-bit length counts head and body together, so the head is taken off the limit.
constexpr std::size_t MostBytes = std::numeric_limits<std::uint16_t>::max() - SocketPackger::headSize;

}  // namespace

std::unique_ptr<RelayConnection> RelayConnection::open(const std::string& host, int port,
                                                       const std::atomic<bool>& cancelled) {
    const TcpConnect result = connectTcp(host, port, cancelled);
    if (!result.stream) return nullptr;
    result.stream->giveUpAfter(LongestSilence);
    return std::make_unique<RelayConnection>(result.stream);
}

void RelayConnection::send(const Voice::ToServer& message) {
    SocketPackger frame;
    frame.message = message.SerializeAsString();
    // Checked before the cast below, which would silently wrap a larger size.
    if (frame.message.size() > MostBytes) throw std::length_error("a message that no frame can hold");
    frame.pkgLen = static_cast<std::uint16_t>(SocketPackger::headSize + frame.message.size());
    stream_->write(frame.encode());
}

void RelayConnection::receive(const std::function<void(const Voice::ToClient&)>& take) {
    std::array<char, 16384> bytes;
    while (const std::size_t size = stream_->read(bytes)) received_.append(bytes.data(), size);
    std::string_view rest = received_;
    Voice::ToClient message;
    while (const auto frame = SocketPackger::cutFrom(rest)) {
        // A cut frame no longer has its length field, so the rest of the head is shorter by that
        // much.
        const std::string_view body = frame->substr(SocketPackger::headSize - SocketPackger::lengthSize);
        if (message.ParseFromArray(body.data(), static_cast<int>(body.size()))) take(message);
    }
    // An incomplete frame stays for the next call.
    received_.erase(0, received_.size() - rest.size());
}

}  // namespace voice
