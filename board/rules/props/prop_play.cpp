/*
 * Ties each kind of prop to its timing and its choosing function, and carries out a play once it
 * is chosen. A play is complete before the board changes: apply then writes its changes, swaps and
 * new tiles into the board, and resolve calls apply first and runs the cascade from the cells that
 * the play names. The lookup by kind also serves the timing.
 */
#include "board/rules/props/prop_play.h"

#include <algorithm>

#include "board/rules/props/choices.h"

namespace Game {
namespace {

constexpr prop_row rows[] = {
    {PkBomb, false, {1.3f, 1.3f}, 0, props::bomb},
    {PkDuck, false, {4, 4}, 0, props::duck},
    {PkPaint, false, {5, 5}, 0, props::paint},
    {PkDragonfly, true, {4, 5}, 0, props::dragonfly},
    {PkMagicHat, false, {5, 5}, 0, props::hat},
    {PkBalloon, false, {4, 4}, 0, props::balloon},
    {PkOwl, false, {4.5f, 4.5f}, 0.5f, props::owl},
    {PkRocket, false, {2, 2}, 0, props::rocket},
    {PkLaser, true, {2.5f, 2.5f}, 0, props::laser},
    {PkSrLightning, true, {3, 3.5f}, 0, props::lightning},
    {PkSrUfo, false, {3.5f, 3.5f}, 0, props::ufo},
    {PkSrCaptainDuck, false, {6, 6}, 0, props::captain_duck},
    {PkSrEmperor, false, {5, 5}, 0, props::emperor},
    {PkSrSnake, false, {5, 5}, 0.25f, props::snake},
    {PkSrPunkBoy, false, {4, 4}, 0.125f, props::punk_boy},
    {PkSrLaba, false, {8, 8}, 0, props::slot_machine},
    {PkSrDeng, false, {9, 9}, 0, props::lamp},
    {PkSrMagician, true, {7, 7}, 0, props::magician},
};

}  // namespace

std::span<const prop_row> all_props() {
    return rows;
}

const prop_row* find_prop(int kind) {
    const auto row = std::ranges::find(rows, kind, &prop_row::kind);
    return row == std::end(rows) ? nullptr : row;
}

// A play's own length adds to the table's time: an owl with three swaps takes 4.5 + 3 * 0.5 = 6
// seconds.
prop_time time_of(const prop_play& play) {
    // Tested before the table, since the second stage carries the punk boy's kind and would get
    // his first stage's time.
    if (play.second_stage) {
        const float roulette = play.aims.size() > 1 ? 2 : 0.6f;
        return {roulette, roulette};
    }
    // The kind must be in the table; the result is used without a test for null.
    const prop_row& row = *find_prop(play.kind);
    const float longer = row.each * static_cast<float>(play.aims.size() + play.swaps.size());
    return {row.time.pause + longer, row.time.hit + longer};
}

bool has_special(const board& board, cells among) {
    for (cell c : among) {
        if (board.GetStar(c)->special()) return true;
    }
    return false;
}

void apply(board& board, const prop_play& play) {
    for (const auto& [at, face] : play.changes) {
        game_star& star = *board.GetStar(at);
        star.fun = face.fun;
        star.tempFun = face.tempFun;
        star.kind = face.kind;
    }
    for (const swap_move& swap : play.swaps) board.exchange(swap.from, swap.to);
    // The new tiles go on top of full columns, which stay one too high until the first step has
    // cleared a cell in each.
    for (const new_star& star : play.row) {
        board.Stars_7xN.at(star.at.x).push_back(std::make_shared<game_star>(star.at, star.kind, star.fun));
    }
}

std::vector<step> resolve(board& board, ny_Random& random, const prop_play& play, move_state& move) {
    apply(board, play);
    if (play.row.empty()) {
        // Cells in `hit` win over `moved`. The test for lines has to come after apply, as it must
        // see the new colours and places.
        return resolve(board, random, play.hit.empty() ? CheckDestroy(board, play.moved) : play.hit, move);
    }
    // With new tiles waiting, the first step is played here by hand, so that they fill the gaps.
    // Only after that fall does `moved` name the cells where they lie, and the usual cascade can
    // go on from there.
    step first;
    first.plan = plan_step(board, random, play.hit, move);
    clear_step(board, first.plan);
    queued_tiles row(board);
    first.fall = fall_step(board, first.plan, row);
    std::vector<step> steps = resolve(board, random, CheckDestroy(board, play.moved), move);
    steps.insert(steps.begin(), first);
    return steps;
}

// Makes no draws and names no cells; its time in the table is all that sets it apart.
prop_play props::lamp(const board&, ny_Random&, cell) {
    return {.kind = PkSrDeng};
}

}  // namespace Game
