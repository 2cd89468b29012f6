#pragma once

#include <array>

#include "board/rules/board.h"

namespace Game {

/// What the hint search reads: a copy, so that it can run on another thread than the board.
struct hint_snapshot {
    struct star {
        bool present = false;
        BlockKind kind = BkUnknown;
        BlockFunct fun = BfNormal;
        BlockFunct tempFun = BfNormal;
    };
    counted<star, cell_count> stars;  // by cell::index()
    BlockKind own_kind = BkUnknown;
    bool can_use_prop = false;
    bool can_use_hammer = false;
    bool can_use_refresh = false;
    bool busy = false;

    const star* at(cell c) const;  // null where there is no tile
};

/// The tiles of a board as a snapshot sees them; the caller adds who plays and what he may use.
hint_snapshot take_snapshot(const board& board);

/// What it is worth to move a tile by one cell to the left, right, up or down; 0 where that completes nothing.
struct tips_data {
    int posX = 0, posY = 0;
    int lScore = 0, rScore = 0, uScore = 0, dScore = 0;
};
tips_data get_one_tips_data(const hint_snapshot& board, cell c);
using tips_grid = by_cell<tips_data>;
tips_grid get_all_tips_data(const hint_snapshot& board);

/// A score of 0 means that there is none.
struct tips_move {
    cell star_1, star_2;
    int Score = 0;
};
struct tips_hammer {
    cell star;
    int Score = 0;
};

tips_move GetBestMove(const hint_snapshot& board);
tips_hammer GetBestHammer(const hint_snapshot& board);

enum class hint_type { none, prop, move, sk_hammer, sk_refresh };
struct hint {
    hint_type type = hint_type::none;
    tips_move move;
    tips_hammer hammer;
};

hint find_hint(const hint_snapshot& board);

}  // namespace Game
