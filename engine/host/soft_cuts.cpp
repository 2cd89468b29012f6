/*
 * Adds to the sound an offset that bridges the jump at a cut and shrinks with every frame.
 */
#include "engine/host/soft_cuts.h"

#include <cmath>

namespace engine {
namespace {

/// Until a third is left.
constexpr float FadeSeconds = .008f;

}  // namespace

SoftCuts::SoftCuts(int rate, int channels)
    : fade_(std::exp(-1 / (FadeSeconds * static_cast<float>(rate)))),
      last_(static_cast<std::size_t>(channels)),
      rest_(static_cast<std::size_t>(channels)) {}

void SoftCuts::apply(std::span<float> samples) {
    const std::size_t channels = last_.size();
    if (samples.size() < channels) return;
    if (expected_ > 0) {
        --expected_;
        // If .5 was heard last and the new part begins at -.1, the rest is .6 and the first sample
        // comes out as .5 again. An unfinished rest may be replaced, since last_ already contains
        // it.
        for (std::size_t c = 0; c < channels; ++c) rest_[c] = last_[c] - samples[c];
    }
    for (; samples.size() >= channels; samples = samples.subspan(channels))
        for (std::size_t c = 0; c < channels; ++c) {
            last_[c] = samples[c] += rest_[c];
            rest_[c] *= fade_;
        }
}

}  // namespace engine
