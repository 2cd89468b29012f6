/*
 * Scales each frame by a gain that falls at once when a peak demands it and climbs back by a fixed
 * step per frame.
 */
#include "engine/host/limiter.h"

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

constexpr float Ceiling = .97f, RecoverySeconds = .25f;

}  // namespace

Limiter::Limiter(int rate, int channels)
    : channels_(static_cast<std::size_t>(channels)), recovery_(1 / (RecoverySeconds * static_cast<float>(rate))) {}

void Limiter::apply(std::span<float> samples) {
    for (; samples.size() >= channels_; samples = samples.subspan(channels_)) {
        const auto frame = samples.first(channels_);
        float peak = 0;
        for (const float sample : frame) peak = std::max(peak, std::abs(sample));
        gain_ = std::min(1.f, gain_ + recovery_);
        // A peak of 1.94 sets the gain to .5; at 48000 frames a second it is back at 1 after 6000
        // quiet frames. Silence never gets to the division.
        if (peak * gain_ > Ceiling) gain_ = Ceiling / peak;
        for (float& sample : frame) sample *= gain_;
    }
}

}  // namespace engine
