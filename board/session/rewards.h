#pragma once

#include "board/rules/game_star.h"

namespace Game {

/// What a step earns reaches the player a little later. What is still on its way when the match is cleared is lost.
struct rewards {
    /// One prop energy for a cleared tile.
    static void energy(const game_star& star, std::int64_t uid);
    static void extra_move(cell special, std::int64_t uid);
    static void Clear();
};

}  // namespace Game
