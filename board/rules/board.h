#pragma once

#include <deque>
#include <optional>

#include "board/rules/game_star.h"

namespace Game {

struct board {
    by_cell<star_ref> Stars_7x7;
    /// What will fall into each column, next first.
    counted<std::deque<star_ref>, board_size> Stars_7xN;

    /// Nothing for an empty cell and for one off the board.
    const star_ref& GetStar(cell c) const { return c.on_board() ? Stars_7x7[c] : nobody; }
    const star_ref& GetStar(int x, int y) const { return GetStar({x, y}); }
    /// Puts the tile into the cell and tells it so; the cell must lie on the board.
    void place(cell c, star_ref star);
    star_ref take(cell c);
    void exchange(cell a, cell b);
    /// Lets the tile fall `rows` rows to row y of its column and returns the time until it has landed;
    /// -1, and nothing moves, when that cell is taken.
    float MoveToY(star_ref star, int y, int rows);

  private:
    static inline const star_ref nobody;
};

/// The match test: which of the given cells hold a tile with a line of three or more through it.
/// The lines are left in the tiles' `destroy_list`.
cells CheckDestroy(const board& board, cells checker);

/// Ends what props have lent: tiles with a temporary kind become plain. Returns where.
cells reset_temp(board& board);

/// Tiles that hang together in one colour. The search takes what it finds out of the map; it finds the start itself
/// when that lies in the map and has such a neighbour.
std::optional<cell> get_dir_samekind_in_map(const board& board, cell from, cell direction, cells& map);
cells get_nearby_samekind_in_map(const board& board, cell start, cells& map);
/// The same among a list of cells, and on the whole board.
cells get_nearby_samekind_in_list(const board& board, cell start, cells among);
cells SameKind_nearby(const board& board, cell start);

}  // namespace Game
