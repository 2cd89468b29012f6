#pragma once

#include "board/rules/hint.h"
#include "board/rules/moves.h"
#include "core/random/ny_random.h"

namespace localserver {

struct RobotAction {
    Game::hint_type type = Game::hint_type::move;
    Game::swap_move move;  // hammer and prop are used on `from`
};

/// What a friendly player does on a board that has a move: the best he sees, or just something. The higher the league
/// that he plays in, the more he sees.
RobotAction chooseAction(const Game::board& board, const Game::hint_snapshot& seen, int prop, int league,
                         ny_Random& random);

/// Milliseconds that he looks and thinks before it.
int thinkingTime(ny_Random& random);

}  // namespace localserver
