#pragma once

#include <functional>
#include <memory>

namespace nyFramework {

/// An easing function: from the share of time to the share of the way.
using ny_delegate_ff = std::function<float(float)>;

enum class ny_tweenType {
    ONCE,      ///< stops at 1 and finishes
    LOOP,      ///< starts over at 0, for ever
    PINGPONG,  ///< to 1 and back to 0, for ever
};

/// A value that runs from 0 to 1 over a time. The frame hub makes, advances and reuses them.
class ny_tweener : public std::enable_shared_from_this<ny_tweener> {
  public:
    using Callback = std::shared_ptr<const std::function<void()>>;

    ny_tweener() : tween_id(TWEENID++) {}

    /// Play time without the delay.
    double tween_time() const;
    /// What the update callback is given.
    float TweenValue() const;
    void SetCuve(ny_delegate_ff curve) { _curve_func = std::move(curve); }
    void Reset();
    void PlayForwards();
    void PlayBackwards();
    /// Switches the mode without changing the play time.
    void Play(ny_tweenType mode);
    void Pause() { isPlaying = false; }
    /// Forgets both callbacks; one that runs just now ends undisturbed.
    void Clear();
    void tweenUpdate(float seconds);
    void tween_finish();

    const int tween_id;
    Callback event_finish, event_update;
    ny_tweenType TType = ny_tweenType::ONCE;
    float duration = 1, delay = 0;
    bool isForward = true, isPlaying = false, isFinish = false;
    double paly_time = 0;
    ny_delegate_ff _curve_func;

  private:
    static inline int TWEENID = 0;
};

using TweenerPtr = std::shared_ptr<ny_tweener>;

}  // namespace nyFramework
