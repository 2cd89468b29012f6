#pragma once

#include <functional>

#include "board/rules/step.h"
#include "board/session/result_destroy.h"

namespace Game {

/// Plays the local player's own moves ahead of the server: the rules' steps, one after the other in their time.
class game_logic2 {
  public:
    static constexpr const char* key = "game_logic2";

    /// A move runs, or the server's word on it is awaited.
    static bool checking();

    /// The board's first fall.
    void Init();
    void Clear();

    /// A move: fill `queue_destroy` with what starts it, reset, run. Or change tiles, name them in `queue_move`, reset
    /// and check. The action runs when the board has come to rest again, before anybody else may use it.
    void reset_logic(play_type type, std::function<void()> finish = {});
    void runDestroy();
    void check_move_end();
    bool CheckDestroy(cells checker);
    /// Lets the columns fall and fills them from the drop queues; the local player draws what these lack.
    void check_empty(cells columns, std::function<void()> finish = {});

    cells queue_destroy;
    cells queue_move;
    move_state move;

  private:
    void showStep() const;
    void clearStep();
    void fallStep();
    /// Goes on when the last tile has come down.
    void land(const step_fall& fall, std::function<void()> finish);

    std::int64_t mover_ = 0;
    std::function<void()> finish_;
    step_plan plan_;
    gResultInfo_destroy result_;
};

}  // namespace Game
