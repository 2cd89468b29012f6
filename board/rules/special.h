#pragma once

#include "board/rules/board.h"
#include "core/random/ny_random.h"

namespace Game {

/// How long a blast takes before its step clears; 0 for a plain tile.
float effect_time(BlockFunct fun);
float effect_time(const game_star& star);

/// Fires every special among the matched cells with all that it sets off, and returns what they hit.
/// Lightning draws its targets here, in firing order.
cells RunSpecial2(const board& board, cells matched, ny_Random& random);

}  // namespace Game
