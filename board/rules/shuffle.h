#pragma once

#include <optional>

#include "board/rules/board.h"
#include "core/random/ny_random.h"

namespace Game {

/// Nothing lines up yet, and something can.
bool playable(const board& board);

/// A playable board of new plain tiles.
void deal_board(board& board, ny_Random& random);

/// Mixes the board's own tiles until it is playable. Only tiles that no order makes playable are dealt anew.
void reshuffle(board& board, ny_Random& random);

using star_grid = by_cell<star_ref>;
using face_grid = by_cell<star_face>;

enum class mix_error { none, unknown_face, too_few };

struct mixed_board {
    star_grid grid;
    mix_error error = mix_error::none;
};

/// Chooses which of the board's tiles goes where to give the wanted board. The board itself stays as it is.
/// `random` must not be the match's generator, which a mix leaves alone.
mixed_board arrange(const board& board, const face_grid& wanted, ny_Random& random);

}  // namespace Game
