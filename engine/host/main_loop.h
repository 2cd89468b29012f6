#pragma once

#include "engine/host/window.h"

namespace engine {

/// The frames that the client is due, by a clock in seconds.
class FramePace {
  public:
    explicit FramePace(double now) : due_(now), last_(now) {}
    /// How long the next frame may still wait.
    double wait(double now) const { return due_ - now; }
    /// Begins a frame and tells its time. A stall counts as a third of a second at most: otherwise whatever waits for
    /// an answer would give up before the answer could be read.
    float begin(double now);
    /// Nothing of the time up to now is made up for, as after a stay in the background.
    void skip(double now);

  private:
    double due_, last_;
};

/// Runs 60 frames a second until the window is closed, and none while nobody can see it.
void runFrames(Window& window);

}  // namespace engine
