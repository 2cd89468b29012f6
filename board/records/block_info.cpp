#include "board/records/block_info.h"

namespace Game {

cell cell_of(const VexMatch3::BlockInfo& block) {
    return {block.pos_x(), block.pos_y()};
}

VexMatch3::BlockInfo block_at(cell c) {
    VexMatch3::BlockInfo block;
    block.set_pos_x(c.x);
    block.set_pos_y(c.y);
    return block;
}

cells cells_of(const block_list& blocks) {
    cells result;
    for (const VexMatch3::BlockInfo& block : blocks) {
        if (cell_of(block).on_board()) result.add(cell_of(block));
    }
    return result;
}

star_ref star_of(const VexMatch3::BlockInfo& block) {
    auto star = std::make_shared<game_star>(cell_of(block), static_cast<BlockKind>(block.block_kind()),
                                            static_cast<BlockFunct>(block.block_finct()),
                                            static_cast<BlockFunct>(block.tmp_block_finct()));
    star->light_dList = cells_of(block.pre_destroy_block_list());
    return star;
}

const VexMatch3::BlockInfo* block_in(const VexMatch3::BlockTable& table, cell c) {
    if (c.x >= table.block_data_size() || c.y >= table.block_data(c.x).block_list_size()) return nullptr;
    return &table.block_data(c.x).block_list(c.y);
}

}  // namespace Game
