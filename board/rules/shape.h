#pragma once

#include <optional>

#include "board/rules/step.h"

namespace Game {

/// The special that a tile becomes by the lines through it; none for a line of three.
std::optional<BlockFunct> CheckSpecial(const game_star& star);

/// Makes the step's new specials, at most one in each matched group.
void check_special_star(const board& board, step_plan& plan);

}  // namespace Game
