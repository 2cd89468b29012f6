#pragma once

#include "core/hub/frame_hub.h"
#include "engine/elements/image.h"
#include "engine/elements/text.h"
#include "engine/scene/node.h"

namespace Game {

/// The time that is left of a turn: one bar for the own team, one for the others, and a countdown at the end.
class turn_bar {
  public:
    explicit turn_bar(engine::Node& sliders);
    ~turn_bar();
    turn_bar(const turn_bar&) = delete;
    turn_bar& operator=(const turn_bar&) = delete;

    /// Whose turn it is decides the bar and its caption.
    enum class Turn { Own, Partner, Rival };
    void Show(Turn turn);
    /// The time runs.
    void Play(Turn turn);
    void Stop();
    void ResetTimer();
    /// Nobody is on turn.
    void Hide();

    const engine::Identity& identity() const { return timers_.identity(); }

  private:
    void fill(float share);
    void follow();
    void countDown(float seconds);
    void warn(bool on);

    nyFramework::Timers timers_;
    engine::Ref<engine::Node> rival_, own_, red_, count_;
    bool warning_ = false;
};

}  // namespace Game
