/*
 * Translates between the board's own types and the protocol's messages: cells, tiles, whole tables
 * and the outcome of a step. block_at writes the place alone, block_of adds the kind and the
 * functions, and the larger conversions build on these two. Enum values are cast by number, so the
 * enums of both sides must agree in their numbers.
 */
#include "board/records/block_info.h"

namespace Game {
namespace {

const new_special* special_at(const step_plan& plan, cell c) {
    for (const new_special& special : plan.specials) {
        if (special.at == c) return &special;
    }
    return nullptr;
}

}  // namespace

cell cell_of(const VexMatch3::BlockInfo& block) {
    return {block.pos_x(), block.pos_y()};
}

VexMatch3::BlockInfo block_at(cell c) {
    VexMatch3::BlockInfo block;
    block.set_pos_x(c.x);
    block.set_pos_y(c.y);
    return block;
}

VexMatch3::BlockInfo block_of(cell c, const star_face& face) {
    VexMatch3::BlockInfo block = block_at(c);
    block.set_block_kind(static_cast<GameCommon::BlockKind>(face.kind));
    block.set_block_finct(static_cast<GameCommon::BlockFunct>(face.fun));
    block.set_tmp_block_finct(static_cast<GameCommon::BlockFunct>(face.tempFun));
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
    // cells_of drops places off the board, so the star keeps only targets that exist.
    star->light_dList = cells_of(block.pre_destroy_block_list());
    return star;
}

VexMatch3::BlockTable table_of(const board& board) {
    VexMatch3::BlockTable table;
    // The outer list runs over x and the inner one over y. block_in finds a cell by these two
    // indices, so a column's cells must come in the order of y.
    for (int x = 0; x < board_size; ++x) {
        VexMatch3::BlockData& column = *table.add_block_data();
        for (cell c : cells::column(x)) *column.add_block_list() = block_of(c, board.GetStar(c)->face());
    }
    return table;
}

const VexMatch3::BlockInfo* block_in(const VexMatch3::BlockTable& table, cell c) {
    // Only the upper ends are tested here; the caller must pass coordinates that are not negative.
    if (c.x >= table.block_data_size() || c.y >= table.block_data(c.x).block_list_size()) return nullptr;
    return &table.block_data(c.x).block_list(c.y);
}

VexMatch3::BlockMatchResult result_of(const step& step) {
    VexMatch3::BlockMatchResult result;
    for (const taken_star& taken : step.plan.taken) {
        // Where a special arises, the taken tile goes into the special list with the new function;
        // otherwise it goes into the clear list with its own. So a taken tile stands in one of the
        // two lists, not in both.
        const new_special* special = special_at(step.plan, taken.at);
        VexMatch3::BlockInfo& block = special ? *result.add_special_black() : *result.add_clear_black();
        block = block_of(taken.at, {.fun = special ? special->fun : taken.fun, .kind = taken.kind});
        if (!special) block.set_second_block_finct(static_cast<GameCommon::BlockFunct>(taken.fun2));
        for (cell struck : taken.lightning) *block.add_pre_destroy_block_list() = block_at(struck);
    }
    for (const new_star& star : step.fall.new_tiles) {
        *result.add_new_black() = block_of(star.at, {.fun = star.fun, .kind = star.kind});
    }
    return result;
}

}  // namespace Game
