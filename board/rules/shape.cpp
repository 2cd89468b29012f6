/*
 * Decides which matched tiles turn into specials. The matched cells are split into connected
 * groups of one colour, each tile of a group is judged by the lines through it, and the best
 * result of the group is noted in the plan. The tiles are changed only after all groups have been
 * judged. The lines must have been found beforehand, since the judging reads each tile's
 * destroy_list.
 */
#include "board/rules/shape.h"

namespace Game {
namespace {

int priority(BlockFunct fun) {
    switch (fun) {
        case BkVertical:
            return 1;
        case BfHorizontal:
            return 2;
        case BkSuperBomb:
            return 3;
        case BkLightning:
            return 4;
        default:
            return 0;
    }
}

/// The best shape wins; among equals the first column, then the lowest row, which is the order of the walk.
std::optional<new_special> best_special(const board& board, cells region) {
    std::optional<new_special> best;
    for (cell c : region) {
        const std::optional<BlockFunct> fun = CheckSpecial(*board.GetStar(c));
        // The strict comparison keeps the earlier cell among equals.
        if (fun && (!best || priority(*fun) > priority(best->fun))) best = {c, *fun, region};
    }
    return best;
}

}  // namespace

std::optional<BlockFunct> CheckSpecial(const game_star& star) {
    // The list counts the other tiles, not this one: a line of three gives 2, a line of four gives
    // 3.
    if (star.destroy_list.size() < 3) return std::nullopt;
    const int in_column = (star.destroy_list & cells::column(star.posX)).size();
    const int in_row = star.destroy_list.size() - in_column;
    // Four others in one direction make a line of five. Two in the column and two in the row make
    // a corner or cross, hence BkSuperBomb; three in the row alone give BfHorizontal.
    if (in_column >= 4 || in_row >= 4) return BkLightning;
    if (in_column >= 1 && in_row >= 1) return BkSuperBomb;
    return in_row >= 1 ? BfHorizontal : BkVertical;
}

void check_special_star(const board& board, step_plan& plan) {
    cells rest = plan.matched;
    while (!rest.empty()) {
        const cell start = rest.first();
        // Adding the start itself makes `rest` shrink in every round, so the loop ends.
        const cells region = get_nearby_samekind_in_list(board, start, rest) | cells{start};
        rest -= region;
        if (region.size() < 4) continue;
        // A large group may still yield nothing: in a block of two rows by three, each tile has
        // only two others in its line.
        if (const auto special = best_special(board, region)) plan.specials.push_back(*special);
    }
    for (const new_special& special : plan.specials) board.GetStar(special.at)->ChangeFun(special.fun);
}

}  // namespace Game
