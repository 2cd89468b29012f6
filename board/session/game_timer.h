#pragma once

namespace Game {

/// The turn's clock. What is shown meanwhile is paid from the pause first, so that it does not eat the turn.
class game_timer {
  public:
    static void runTimer(float seconds);
    static void Clear();
    static void pause(float seconds) { pause_time += seconds; }
    static bool CanPlay();
    /// The turn's bar; the clock runs without it as well.
    static void Play();
    static void ResetTimer();

    static inline float pause_time = 0;
    static inline float round_time = 0;

  private:
    static void tick(float seconds);
};

}  // namespace Game
