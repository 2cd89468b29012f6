#include "voice/played_voice.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace voice {
namespace {

/// Full scale stays below what the bridge takes for silence, and the seats' threshold lies 41 dB below it.
constexpr double Scale = 66 * 32768.;

constexpr std::size_t frames(std::size_t count) {
    return count * static_cast<std::size_t>(VoiceFrames.length);
}
/// Waits for so many before it sounds, so that a late packet leaves no gap.
constexpr std::size_t Buffered = frames(3);
/// A speaker that is slower than the microphone would fall behind more and more.
constexpr std::size_t Longest = frames(10);

}  // namespace

void Loudness::add(std::span<const float> samples) {
    for (const float sample : samples) squares_ += static_cast<double>(sample) * sample;
    count_ += samples.size();
}

std::optional<float> Loudness::take() {
    const double squares = std::exchange(squares_, 0);
    const std::size_t count = std::exchange(count_, 0);
    if (count == 0) return std::nullopt;
    return static_cast<float>(Scale * std::sqrt(squares / static_cast<double>(count)));
}

void PlayedVoice::take(std::string_view packet) {
    const std::span<const float> samples = decoder_.decode(packet);
    loudness.add(samples);
    waiting_.insert(waiting_.end(), samples.begin(), samples.end());
    if (waiting_.size() > Longest)
        waiting_.erase(waiting_.begin(), waiting_.end() - static_cast<std::ptrdiff_t>(Buffered));
}

void PlayedVoice::mixInto(std::span<float> samples) {
    sounds_ = sounds_ ? !waiting_.empty() : waiting_.size() >= Buffered;
    const std::size_t count = sounds_ ? std::min(samples.size(), waiting_.size()) : 0;
    for (std::size_t i = 0; i < count; ++i) samples[i] += volume * waiting_[i];
    waiting_.erase(waiting_.begin(), waiting_.begin() + static_cast<std::ptrdiff_t>(count));
}

}  // namespace voice
