#pragma once

namespace Game {

/// Shows the local player what he might do when he has done nothing for a while.
struct game_tips {
    static void CheckBast();
    static void Clear();
};

}  // namespace Game
