#pragma once

#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/host/headset.h"

struct OpusEncoder;
struct OpusDecoder;

namespace voice {

/// A packet carries one of these.
inline constexpr engine::SampleFrames VoiceFrames{.rate = 48000, .length = 960};

class Encoder {
  public:
    Encoder();
    /// Takes exactly one frame. Empty while nobody speaks.
    std::string encode(std::span<const float> samples);

  private:
    std::unique_ptr<OpusEncoder, void (*)(OpusEncoder*)> encoder_;
};

class Decoder {
  public:
    Decoder();
    /// Valid until the next one; empty for what is no packet.
    std::span<const float> decode(std::string_view packet);

  private:
    std::unique_ptr<OpusDecoder, void (*)(OpusDecoder*)> decoder_;
    std::vector<float> samples_;
};

}  // namespace voice
