#pragma once

#include <span>

namespace engine {

/// Keeps everything that sounds together below full scale: what would exceed it makes all of it quieter at once, and
/// the level comes back slowly.
class Limiter {
  public:
    Limiter(int rate, int channels);

    /// Frame after frame, all channels of one beside each other.
    void apply(std::span<float> samples);

  private:
    std::size_t channels_;
    float gain_ = 1, recovery_;
};

}  // namespace engine
