#pragma once

#include <functional>

#include "core/hub/frame_hub.h"

namespace GameGuide {

/// A step of the tutorial, from the moment at which it is its turn. Everything that it starts stands under its timers.
class guide_base {
  public:
    virtual ~guide_base() = default;

    virtual void OnGuide() = 0;
    /// Nothing of it goes on.
    void Clear() { timers_.clear(); }

    /// It is over. Set by whoever runs it.
    std::function<void()> guide_finish;

  protected:
    const nyFramework::Timers& timers() const { return timers_; }

  private:
    nyFramework::Timers timers_;
};

}  // namespace GameGuide
