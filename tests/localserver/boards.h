#pragma once

#include "board/rules/board.h"
#include "localserver/match/records.h"

namespace localserver {

// Puts the tiles of a message onto a board.
inline void load(Game::board& board, const VexMatch3::BlockTable& table) {
    for (const VexMatch3::BlockData& column : table.block_data()) {
        for (const VexMatch3::BlockInfo& block : column.block_list()) {
            board.place(cellOf(block), std::make_shared<Game::game_star>(
                                           cellOf(block), static_cast<Game::BlockKind>(block.block_kind()),
                                           static_cast<Game::BlockFunct>(block.block_finct()),
                                           static_cast<Game::BlockFunct>(block.tmp_block_finct())));
        }
    }
}

}  // namespace localserver
