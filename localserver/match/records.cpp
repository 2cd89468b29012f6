/*
 * Turns board tiles and the steps of a cascade into the protobuf records that clients are sent,
 * and reads a cell back out of such a record. Positions are written in one place, and the variant
 * with colour and effect builds on it. A step is written in two passes: first the tiles that were
 * taken, sorted by whether a special arises in their cell, then the new ones that fell in.
 */
#include "localserver/match/records.h"

namespace localserver {
namespace {

VexMatch3::BlockInfo blockOf(Game::cell cell, Game::BlockKind kind, Game::BlockFunct fun) {
    // The qualified name is needed: inside the unnamed namespace a plain blockOf finds only this
    // overload.
    VexMatch3::BlockInfo block = localserver::blockOf(cell);
    block.set_block_kind(static_cast<GameCommon::BlockKind>(kind));
    block.set_block_finct(static_cast<GameCommon::BlockFunct>(fun));
    return block;
}

const Game::new_special* specialAt(const Game::step_plan& plan, Game::cell cell) {
    for (const Game::new_special& special : plan.specials) {
        if (special.at == cell) return &special;
    }
    return nullptr;
}

}  // namespace

Game::cell cellOf(const VexMatch3::BlockInfo& block) {
    return {block.pos_x(), block.pos_y()};
}

VexMatch3::BlockInfo blockOf(Game::cell cell) {
    VexMatch3::BlockInfo block;
    block.set_pos_x(cell.x);
    block.set_pos_y(cell.y);
    return block;
}

VexMatch3::BlockTable tableOf(const Game::board& board) {
    VexMatch3::BlockTable table;
    for (int x = 0; x < Game::board_size; ++x) {
        VexMatch3::BlockData& column = *table.add_block_data();
        for (int y = 0; y < Game::board_size; ++y) {
            const Game::star_ref& star = board.GetStar(x, y);
            VexMatch3::BlockInfo& block = *column.add_block_list();
            block = blockOf({x, y}, star->kind, star->fun);
            block.set_tmp_block_finct(static_cast<GameCommon::BlockFunct>(star->tempFun));
        }
    }
    return table;
}

VexMatch3::BlockMatchResult resultOf(const Game::step& step) {
    VexMatch3::BlockMatchResult result;
    for (const Game::taken_star& taken : step.plan.taken) {
        const Game::new_special* special = specialAt(step.plan, taken.at);
        VexMatch3::BlockInfo& block = special ? *result.add_special_black() : *result.add_clear_black();
        // A cell in which a special arises keeps the colour of the tile taken there, but shows the
        // special's effect instead of the old one.
        block = blockOf(taken.at, taken.kind, special ? special->fun : taken.fun);
        if (!special) block.set_second_block_finct(static_cast<GameCommon::BlockFunct>(taken.fun2));
        for (Game::cell struck : taken.lightning) *block.add_pre_destroy_block_list() = blockOf(struck);
    }
    for (const Game::new_star& star : step.fall.new_tiles) {
        *result.add_new_black() = blockOf(star.at, star.kind, star.fun);
    }
    return result;
}

}  // namespace localserver
