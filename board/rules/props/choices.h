#pragma once

#include "board/rules/props/prop_play.h"

/// What each prop does with a board. The draws, their order and their ranges are the same on both sides.
namespace Game::props {

prop_play bomb(const board& board, ny_Random& random, cell picked);
prop_play duck(const board& board, ny_Random& random, cell picked);
prop_play paint(const board& board, ny_Random& random, cell picked);
prop_play dragonfly(const board& board, ny_Random& random, cell picked);
prop_play hat(const board& board, ny_Random& random, cell picked);
prop_play balloon(const board& board, ny_Random& random, cell picked);
prop_play owl(const board& board, ny_Random& random, cell picked);
prop_play rocket(const board& board, ny_Random& random, cell picked);
prop_play laser(const board& board, ny_Random& random, cell picked);
prop_play lightning(const board& board, ny_Random& random, cell picked);
prop_play ufo(const board& board, ny_Random& random, cell picked);
prop_play captain_duck(const board& board, ny_Random& random, cell picked);
prop_play emperor(const board& board, ny_Random& random, cell picked);
prop_play snake(const board& board, ny_Random& random, cell picked);
prop_play punk_boy(const board& board, ny_Random& random, cell picked);
prop_play slot_machine(const board& board, ny_Random& random, cell picked);
prop_play lamp(const board& board, ny_Random& random, cell picked);
prop_play magician(const board& board, ny_Random& random, cell picked);

/// The cells whose tiles are wanted, column by column from the bottom: the order in which draws count them.
template <class Wanted>
std::vector<cell> where(const board& board, Wanted wanted) {
    std::vector<cell> found;
    for (cell c : cells::all()) {
        const star_ref& star = board.GetStar(c);
        if (star && wanted(*star)) found.push_back(c);
    }
    return found;
}

inline std::vector<cell> plain_stars(const board& board) {
    return where(board, [](const game_star& star) { return !star.special(); });
}

inline std::vector<cell> stars_of(const board& board, BlockKind kind) {
    return where(board, [kind](const game_star& star) { return star.kind == kind; });
}

inline cells set_of(const std::vector<cell>& list) {
    cells result;
    for (cell c : list) result.add(c);
    return result;
}

}  // namespace Game::props
