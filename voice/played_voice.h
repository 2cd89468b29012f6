#pragma once

#include <cstddef>
#include <deque>
#include <optional>
#include <span>
#include <string_view>

#include "voice/codec.h"

namespace voice {

/// How loud something was since the last look, on the scale by which the seats decide who speaks.
class Loudness {
  public:
    void add(std::span<const float> samples);
    /// None when there was nothing to measure.
    std::optional<float> take();

  private:
    double squares_ = 0;
    std::size_t count_ = 0;
};

/// Another player's voice on its way to the speaker: packets come when the network brings them, samples go when the
/// speaker wants them.
class PlayedVoice {
  public:
    void take(std::string_view packet);
    /// Adds it to what else is heard.
    void mixInto(std::span<float> samples);

    /// 1 is as loud as it came.
    float volume = 1;
    /// Of what has come, whatever the volume: who is muted still shows that he speaks, also without a speaker.
    Loudness loudness;

  private:
    Decoder decoder_;
    std::deque<float> waiting_;
    /// Once it sounds, it goes on until nothing is left.
    bool sounds_ = false;
};

}  // namespace voice
