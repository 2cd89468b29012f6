#pragma once

#include <functional>

#include "board/session/board_view.h"

namespace Game {

/// In design units.
struct drag {
    float x = 0, y = 0;
};

/// A swipe on the board: follows the finger from a tile, and swaps it with the neighbour it is dragged onto.
class game_swaper {
  public:
    static void Start(const star_ref& star);
    static void Move(drag step);
    /// Forgets the swipe, and no longer waits for one that is being shown.
    static void Cancel();
    /// The tile under the finger, as long as it is not dragged anywhere.
    static star_ref Touched() { return dir_ == dir::none ? touch_star : nullptr; }

    /// A swap that the server tells of. The action runs when it has been shown.
    static void SwapeStar(cell a, cell b, std::function<void()> action);

    /// A swap is being shown: no touch counts.
    static inline bool Swaping = false;
    /// Hears of every own swap that was accepted, when it has been shown; the tutorial's.
    static inline std::function<void(const star_ref& touched, const star_ref& second)> OnSwapSuc;

  private:
    enum class dir { none, L, R, U, D };

    static void check_dir();
    static void CheckSwaper(const star_ref& second);
    static void PlaySwape(const shown_swap& swap);

    static inline star_ref touch_star;
    static inline drag move_value;
    static inline dir dir_ = dir::none;
};

}  // namespace Game
