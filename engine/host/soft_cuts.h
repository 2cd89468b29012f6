#pragma once

#include <atomic>
#include <span>
#include <vector>

namespace engine {

/// Where a sound is cut off, or begins in its middle, the wave would jump, and that clicks. Instead the jump dies away
/// within some hundredths of a second; what sounds on is left alone.
class SoftCuts {
  public:
    SoftCuts(int rate, int channels);

    /// Something is about to be cut. On any thread.
    void expect() { expected_ = 2; }
    /// Part after part of what is heard, frame after frame, all channels of one beside each other.
    void apply(std::span<float> samples);

  private:
    /// In how many parts the cut may still come: the next one may be under way already.
    std::atomic<int> expected_ = 0;
    float fade_;
    /// For each channel: what was heard last, and what is left of the jump.
    std::vector<float> last_, rest_;
};

}  // namespace engine
