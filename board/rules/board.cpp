/*
 * Moves tiles between cells and finds which of them match. A tile stores its position as well as
 * lying in a cell, so place, exchange and MoveToY change both together; CheckDestroy starts its
 * runs from the stored position and would search the wrong place if the two differed. The colour
 * searches strike each cell they find from a set of cells still open, and that is what makes them
 * end.
 */
#include "board/rules/board.h"

#include <fmt/format.h>

#include "core/random/ny_random.h"

namespace Game {
namespace {

constexpr float fall_start = 0.1f;
constexpr float landing = 0.1f;
constexpr cell left{-1, 0}, right{1, 0}, up{0, 1}, down{0, -1};

cells run(const board& board, const game_star& star, cell step) {
    cells result;
    for (cell c = star.pos() + step; c.on_board(); c = c + step) {
        const game_star* next = board.Stars_7x7[c].get();
        if (!next || next->kind != star.kind) break;
        result.add(c);
    }
    return result;
}

// Neither run holds the tile itself, so two neighbours complete a line of three: one on the left
// and one on the right are enough, a single one gives an empty set.
cells line(const board& board, const game_star& star, cell back, cell ahead) {
    const cells both = run(board, star, back) | run(board, star, ahead);
    return both.size() >= 2 ? both : cells();
}

}  // namespace

void board::place(cell c, star_ref star) {
    if (star) star->set_pos(c);
    Stars_7x7.at(c.x).at(c.y) = std::move(star);
}

star_ref board::take(cell c) {
    return std::move(Stars_7x7.at(c.x).at(c.y));
}

void board::exchange(cell a, cell b) {
    star_ref first = take(a);
    place(a, take(b));
    place(b, std::move(first));
}

float board::MoveToY(star_ref star, int y, int rows) {
    const int from = star->posY;
    star_ref& target = Stars_7x7.at(star->posX).at(y);
    if (target) {
        if (ny_Random::log) ny_Random::log(fmt::format("move error ({0},{1}) >> ({0},{2})", star->posX, from, y));
        return -1;
    }
    // A tile waiting over the board has a row of 7 or more and no cell to clear. The by-value
    // `star` keeps the tile alive once its cell is emptied.
    if (from < board_size) Stars_7x7[star->posX][from] = nullptr;
    star->posY = y;
    // The picture gets the fall alone, the caller also the pause at either end: 3 rows give 0.41
    // to the picture and 0.61 as the result.
    const float time = rows > 0 ? 0.35f + 0.02f * static_cast<float>(rows) : 0.35f;
    if (star->go) star->go->MoveToY(from, time);
    target = std::move(star);
    return time + fall_start + landing;
}

cells CheckDestroy(const board& board, cells checker) {
    cells found;
    for (cell c : checker) {
        game_star* star = board.Stars_7x7[c].get();
        if (!star) continue;
        star->destroy_list = line(board, *star, left, right) | line(board, *star, up, down);
        if (!star->destroy_list.empty()) found.add(c);
    }
    return found;
}

cells reset_temp(board& board) {
    cells changed;
    for (cell c : cells::all()) {
        const star_ref& star = board.GetStar(c);
        if (!star || star->tempFun <= BfNormal) continue;
        star->fun = star->tempFun = BfNormal;
        changed.add(c);
    }
    return changed;
}

std::optional<cell> get_dir_samekind_in_map(const board& board, cell from, cell direction, cells& map) {
    const cell next = from + direction;
    if (!map.has(next)) return std::nullopt;
    const star_ref &star = board.GetStar(from), &neighbour = board.GetStar(next);
    if (!star || !neighbour || neighbour->kind != star->kind) return std::nullopt;
    map.remove(next);
    return next;
}

cells get_nearby_samekind_in_map(const board& board, cell start, cells& map) {
    cells group;
    // The start is not struck from the map beforehand, so it joins the group only when a neighbour
    // of its colour finds it again; a lone tile yields an empty group.
    cells frontier{start};
    while (!frontier.empty()) {
        const cell c = frontier.first();
        frontier.remove(c);
        for (cell direction : {up, down, left, right}) {
            const std::optional<cell> next = get_dir_samekind_in_map(board, c, direction, map);
            if (!next) continue;
            group.add(*next);
            frontier.add(*next);
        }
    }
    return group;
}

cells get_nearby_samekind_in_list(const board& board, cell start, cells among) {
    return get_nearby_samekind_in_map(board, start, among);
}

cells SameKind_nearby(const board& board, cell start) {
    return get_nearby_samekind_in_list(board, start, cells::all());
}

}  // namespace Game
