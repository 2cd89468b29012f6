#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/scene/component.h"
#include "engine/scene/puppet.h"

namespace engine {

/// The time within a running clip, and the completions that have come due.
class ClipPlayer {
  public:
    /// While the owner's node is shown, `step` is called once a frame with the frame's time.
    ClipPlayer(Component& owner, std::function<void(float)> step);
    ~ClipPlayer();
    ClipPlayer(const ClipPlayer&) = delete;
    ClipPlayer& operator=(const ClipPlayer&) = delete;

    /// Whatever ran before ends without a completion, even one that was already due.
    void play(const Puppet::Clip& clip, float from, bool loop, std::function<void()> complete);
    void stop();
    /// Takes over clip and time of another player, but not who waits for it.
    void copyFrom(const ClipPlayer& other);
    /// Backwards when negative.
    void advance(float seconds);

    const Puppet::Clip* clip() const { return clip_; }
    const std::string& name() const;
    float time() const { return time_; }

  private:
    friend void advanceAnimations(float seconds);
    void deliver();

    Component& owner_;
    std::function<void(float)> step_;
    const Puppet::Clip* clip_ = nullptr;
    float time_ = 0;
    bool loop_ = false, ended_ = false;
    std::shared_ptr<std::function<void()>> complete_;
    int due_ = 0;
};

/// Moves all clips on whose owners are shown, then runs the completions that are still wanted.
void advanceAnimations(float seconds);

}  // namespace engine
