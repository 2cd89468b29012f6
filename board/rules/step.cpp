/*
 * Carries out a cascade step in three parts: `plan_step` decides what goes and what it earns,
 * `clear_step` removes it, and `fall_step` closes the gaps from a tile source. `next_origins` then
 * looks for matches among the tiles that moved. The plan is the link between the parts and names
 * cells as they were before the fall, so it must be used in that order and on the same board.
 * `resolve` runs the whole loop at once, without pauses.
 */
#include "board/rules/step.h"

#include "board/rules/shape.h"
#include "board/rules/special.h"

namespace Game {
namespace {

bool lightning(const game_star& star) {
    return star.fun == BkLightning || star.fun2 == BkLightning;
}

// Needs the blasts to have run, since it copies `light_dList`, and must come before the new
// specials are chosen, so that `taken` shows each tile's old functions. Each cell given must hold
// a tile.
void merge_normal_special(const board& board, step_plan& plan, const move_state& move) {
    for (cell c : plan.matched | plan.hit) {
        game_star& star = *board.GetStar(c);
        star.isFirst = plan.matched.has(c);
        plan.taken.push_back({c, star.kind, star.fun, star.fun2, lightning(star) ? star.light_dList : cells()});
        plan.effect_time = std::max(plan.effect_time, effect_time(star));
        plan.points += star.score;
        if (move.play_type == play_type::normal && star.kind == move.play_kind) ++plan.energy;
    }
}

}  // namespace

cells step_plan::made() const {
    cells result;
    for (const new_special& special : specials) result.add(special.at);
    return result;
}

star_ref drawn_tiles::next(int) {
    auto star = std::make_shared<game_star>();
    star->RandomKind(random_);
    return star;
}

// Gives nothing when the column's queue is empty, which `check_empty` reports as an incomplete
// fall.
star_ref queued_tiles::next(int column) {
    auto& queue = board_.Stars_7xN.at(column);
    if (queue.empty()) return nullptr;
    star_ref star = std::move(queue.front());
    queue.pop_front();
    return star;
}

// Call it once per step: it marks the tiles as fired and adds to the totals in `move`, although
// the board is const.
step_plan plan_step(const board& board, ny_Random& random, cells origins, move_state& move) {
    step_plan plan;
    for (cell c : origins) {
        if (const star_ref& star = board.GetStar(c)) plan.matched |= star->destroy_list | cells{c};
    }
    for (cell c : plan.matched) {
        // Empty cells are dropped here because `merge_normal_special` dereferences each matched
        // cell.
        if (!board.GetStar(c)) plan.matched.remove(c);
    }
    plan.hit = RunSpecial2(board, plan.matched, random) - plan.matched;
    merge_normal_special(board, plan, move);
    check_special_star(board, plan);
    // At most one extra move is earned per move. If steps one and two both make a special,
    // `isAddPoint` is set after the first and the second earns none.
    plan.extra_move = move.play_type == play_type::normal && !move.isAddPoint && !plan.specials.empty();
    // An extra move without a blast still waits 0.5 seconds for its banner; with lightning the
    // delay stays at 1.
    plan.delay = std::max(plan.effect_time, plan.extra_move ? banner_time : 0.0f);
    move.isAddPoint |= plan.extra_move;
    move.all_socre += plan.points;
    move.energy += plan.energy;
    ++move.count;
    return plan;
}

void clear_step(board& board, const step_plan& plan) {
    for (cell c : plan.cleared()) board.take(c);
    // Tiles that become specials are kept on the board and only reset.
    for (cell c : plan.made()) board.GetStar(c)->Reset();
}

step_fall fall_step(board& board, const step_plan& plan, tile_source& source) {
    short_list<game_star*, cell_count> specials;
    // The cells in the plan are out of date once the tiles fall, so the tiles themselves are
    // remembered.
    for (const new_special& special : plan.specials) specials.push_back(board.GetStar(special.at).get());
    step_fall result = check_empty(board, cells::all(), source);
    // A new special may match even if it has not fallen, so its cell is added in either case.
    for (const game_star* special : specials) result.moved.add(special->pos());
    return result;
}

step_fall check_empty(board& board, cells columns, tile_source& source) {
    step_fall result;
    for (int x = 0; x < board_size; ++x) {
        if ((columns & cells::column(x)).empty()) continue;
        auto& column = board.Stars_7x7[x];
        int above = 0;  // the lowest tile that is not yet in its place; from row 7 on they are new
        // `above` never falls behind `y`. With holes in rows 1 and 2, the tile in row 3 goes to 1,
        // 4 to 2, 5 to 3 and 6 to 4; then new tiles come from rows 7 and 8 to rows 5 and 6, each
        // falling two rows.
        for (int y = 0; y < board_size; ++y, ++above) {
            while (above < board_size && !column[above]) ++above;
            if (above == y) continue;
            star_ref star = above < board_size ? std::move(column[above]) : source.next(x);
            if (!star) {
                // Stops at once: tiles that have already fallen stay where they are and the
                // remaining gaps stay open.
                result.complete = false;
                return result;
            }
            if (above >= board_size) {
                star->set_pos({x, above});
                result.new_tiles.push_back({{x, y}, star->kind, star->fun});
            }
            result.falls.push_back({x, above, y});
            result.moved.add({x, y});
            result.longest = std::max(result.longest, board.MoveToY(std::move(star), y, above - y));
        }
    }
    return result;
}

// A new line needs at least one tile that has changed its place, so the rest need no check.
cells next_origins(const board& board, const step_fall& fall) {
    return CheckDestroy(board, fall.moved);
}

std::vector<step> resolve(board& board, ny_Random& random, cells origins, move_state& move) {
    drawn_tiles source(random);
    std::vector<step> steps;
    while (!origins.empty()) {
        step& step = steps.emplace_back();
        step.plan = plan_step(board, random, origins, move);
        clear_step(board, step.plan);
        step.fall = fall_step(board, step.plan, source);
        origins = next_origins(board, step.fall);
    }
    return steps;
}

}  // namespace Game
