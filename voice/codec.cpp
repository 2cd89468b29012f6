/*
 * Wraps Opus for mono speech, one packet per frame. Both directions carry state from packet to
 * packet, so each stream of sound needs its own Encoder or Decoder, fed in order. Failing to
 * create one throws, while a failed encode or decode gives an empty result.
 */
#include "voice/codec.h"

#include <opus.h>

#include <algorithm>
#include <stdexcept>

namespace voice {
namespace {

constexpr int BitsPerSecond = 24000;
constexpr std::size_t LongestPacket = 1275;
/// What the encoder returns when it has nothing to say is no longer than this.
constexpr int SilentPacket = 2;
/// A packet may hold six of our frames.
constexpr std::size_t LongestSound = 5760;

// Passes the codec through, or throws with the text that Opus has for the error.
template <class Codec>
Codec* made(Codec* codec, int error) {
    return error == OPUS_OK ? codec : throw std::runtime_error(opus_strerror(error));
}

OpusEncoder* makeEncoder() {
    int error = 0;
    OpusEncoder* encoder = opus_encoder_create(VoiceFrames.rate, 1, OPUS_APPLICATION_VOIP, &error);
    // Checked before the settings below, which need a valid encoder.
    made(encoder, error);
    opus_encoder_ctl(encoder, OPUS_SET_BITRATE(BitsPerSecond));
    // Discontinuous transmission makes the packets of silence tiny, which encode() relies on.
    opus_encoder_ctl(encoder, OPUS_SET_DTX(1));
    return encoder;
}

OpusDecoder* makeDecoder() {
    int error = 0;
    return made(opus_decoder_create(VoiceFrames.rate, 1, &error), error);
}

}  // namespace

Encoder::Encoder() : encoder_(makeEncoder(), opus_encoder_destroy) {}

std::string Encoder::encode(std::span<const float> samples) {
    std::string packet(LongestPacket, '\0');
    const int size =
        opus_encode_float(encoder_.get(), samples.data(), static_cast<int>(samples.size()),
                          reinterpret_cast<unsigned char*>(packet.data()), static_cast<opus_int32>(packet.size()));
    // Cuts the buffer to what was written. Error codes are negative, so they end up as an empty
    // packet just like silence.
    packet.resize(size > SilentPacket ? static_cast<std::size_t>(size) : 0);
    return packet;
}

// The buffer has its full size from the start, since decode() writes into it and returns a view of
// it.
Decoder::Decoder() : decoder_(makeDecoder(), opus_decoder_destroy), samples_(LongestSound) {}

std::span<const float> Decoder::decode(std::string_view packet) {
    // None at all would ask the decoder to make something up.
    if (packet.empty()) return {};
    const int count = opus_decode_float(decoder_.get(), reinterpret_cast<const unsigned char*>(packet.data()),
                                        static_cast<opus_int32>(packet.size()), samples_.data(),
                                        static_cast<int>(samples_.size()), 0);
    // A negative count is an error and becomes an empty span.
    return {samples_.data(), static_cast<std::size_t>(std::max(count, 0))};
}

}  // namespace voice
