#pragma once

#include <optional>
#include <vector>

#include "board/rules/board.h"

namespace Game {

/// Drags `from` onto its neighbour `to`. Returns the origins of the move's first step;
/// none when the swap is refused, and the board is as before then.
cells apply_swap(board& board, cell from, cell to);

/// Whether a tile would stand in a line of its colour after a step to a neighbouring cell.
bool makes_line(const board& board, cell from, cell step);

/// Whether the tile there can make a move.
bool check_can_move(const board& board, cell c);
/// The first cell, by columns, whose tile can make a move; none on a deadlocked board.
std::optional<cell> check_can_move(const board& board);

struct swap_move {
    cell from, to;
    bool operator==(const swap_move&) const = default;
};

/// Every move of the board, dragged by the tile that makes the line; two specials can be dragged either way.
std::vector<swap_move> possible_moves(const board& board);

}  // namespace Game
