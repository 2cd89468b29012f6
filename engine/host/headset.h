#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <string>

namespace engine {

/// What a microphone or a speaker carries: one channel of samples from -1 to 1, in frames of this length.
struct SampleFrames {
    int rate = 48000;
    int length = 960;
};

/// A device of the sound card that runs while it lives; one that can't be opened stays silent. Its function runs on a
/// thread of its own, frame by frame. Devices are known by their names, and the usual one by none.
class SoundDevice {
  public:
    using Frame = std::function<void(std::span<float> samples)>;

    SoundDevice(const SoundDevice&) = delete;
    SoundDevice& operator=(const SoundDevice&) = delete;

  protected:
    SoundDevice(bool captures, const std::string& name, SampleFrames frames, Frame frame);
    ~SoundDevice();

  private:
    const Frame frame_;
    std::uint32_t device_ = 0;
};

/// Hands over what it hears.
struct Microphone : SoundDevice {
    Microphone(const std::string& name, SampleFrames frames, std::function<void(std::span<const float>)> heard)
        : SoundDevice(true, name, frames, std::move(heard)) {}
};

/// Microphones hear silence, whoever has opened them.
void muteMicrophones(bool mute);

/// Plays what its function puts into the samples, which are silent before.
struct Speaker : SoundDevice {
    Speaker(const std::string& name, SampleFrames frames, Frame fill)
        : SoundDevice(false, name, frames, std::move(fill)) {}
};

}  // namespace engine
