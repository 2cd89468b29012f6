/*
 * Rebuilds a board from its message by walking the columns and their blocks and placing a new
 * game_star for each. The cell comes from the block itself through cell_of, not from its position
 * in the lists; kinds and functions become enum values by a plain cast.
 */
#pragma once

#include "board/records/block_info.h"
#include "board/rules/board.h"

namespace localserver {

// Puts the tiles of a message onto a board.
inline void load(Game::board& board, const VexMatch3::BlockTable& table) {
    for (const VexMatch3::BlockData& column : table.block_data()) {
        for (const VexMatch3::BlockInfo& block : column.block_list()) {
            board.place(Game::cell_of(block),
                        std::make_shared<Game::game_star>(Game::cell_of(block),
                                                          static_cast<Game::BlockKind>(block.block_kind()),
                                                          static_cast<Game::BlockFunct>(block.block_finct()),
                                                          static_cast<Game::BlockFunct>(block.tmp_block_finct())));
        }
    }
}

}  // namespace localserver
