/*
 * Finds out which swaps a board allows and carries one out. The questions are answered from a
 * table of offsets without touching the board, while apply_swap really exchanges the tiles, runs
 * the match test and puts them back when nothing matches. Lines are looked for from the dragged
 * tile's side alone, so one that only the neighbour would gain shows up when the neighbour is
 * asked.
 */
#include "board/rules/moves.h"

#include <algorithm>
#include <cstdlib>

namespace Game {
namespace {

struct pattern {
    cell first, second;  // seen from the tile; in its colour, they make a line with it after its step
};

struct direction {
    cell step;
    pattern patterns[4];
};

// For each step: two ahead, one on either side, two on the one side, two on the other. For a tile
// at (3, 2) stepping up to (3, 3), the first pattern asks (3, 4) and (3, 5).
constexpr direction directions[] = {
    {{0, 1}, {{{0, 2}, {0, 3}}, {{-1, 1}, {1, 1}}, {{-1, 1}, {-2, 1}}, {{1, 1}, {2, 1}}}},
    {{0, -1}, {{{0, -2}, {0, -3}}, {{-1, -1}, {1, -1}}, {{-1, -1}, {-2, -1}}, {{1, -1}, {2, -1}}}},
    {{1, 0}, {{{2, 0}, {3, 0}}, {{1, -1}, {1, 1}}, {{1, -1}, {1, -2}}, {{1, 1}, {1, 2}}}},
    {{-1, 0}, {{{-2, 0}, {-3, 0}}, {{-1, -1}, {-1, 1}}, {{-1, -1}, {-1, -2}}, {{-1, 1}, {-1, 2}}}},
};

// GetStar gives null off the board, so patterns may reach over the edge.
bool has_kind(const board& board, cell c, BlockKind kind) {
    const star_ref& star = board.GetStar(c);
    return star && star->kind == kind;
}

/// Two specials side by side can always be swapped.
bool special_pair(const board& board, const game_star& star, cell step) {
    const star_ref& neighbour = board.GetStar(star.pos() + step);
    return star.special() && neighbour && neighbour->special();
}

bool makes_line(const board& board, const game_star& star, const direction& direction) {
    for (const pattern& pattern : direction.patterns) {
        if (has_kind(board, star.pos() + pattern.first, star.kind) &&
            has_kind(board, star.pos() + pattern.second, star.kind)) {
            return true;
        }
    }
    return false;
}

bool can_drag(const board& board, const game_star& star, const direction& direction) {
    return special_pair(board, star, direction.step) || makes_line(board, star, direction);
}

}  // namespace

bool makes_line(const board& board, cell from, cell step) {
    const auto direction = std::ranges::find(directions, step, &direction::step);
    const star_ref& star = board.GetStar(from);
    return star && direction != std::end(directions) && makes_line(board, *star, *direction);
}

cells apply_swap(board& board, cell from, cell to) {
    const star_ref& dragged = board.GetStar(from);
    const star_ref& target = board.GetStar(to);
    if (!dragged || !target || std::abs(from.x - to.x) + std::abs(from.y - to.y) != 1) return {};
    if (dragged->special() && target->special()) {
        // Both tiles stay in their cells. The target keeps its kind and takes the dragged one's as
        // its second, which has to be copied before it is cleared.
        target->fun2 = dragged->fun;
        dragged->fun = BfNormal;
        return {from, to};
    }
    // `dragged` and `target` refer to the cells, not the tiles, so after this each names the other
    // tile.
    board.exchange(from, to);
    const cells origins = CheckDestroy(board, {from, to});
    if (origins.empty()) board.exchange(from, to);
    return origins;
}

bool check_can_move(const board& board, cell c) {
    const star_ref& star = board.GetStar(c);
    return star && std::ranges::any_of(directions,
                                       [&](const direction& direction) { return can_drag(board, *star, direction); });
}

std::optional<cell> check_can_move(const board& board) {
    for (cell c : cells::all()) {
        if (check_can_move(board, c)) return c;
    }
    return std::nullopt;
}

std::vector<swap_move> possible_moves(const board& board) {
    std::vector<swap_move> moves;
    for (cell c : cells::all()) {
        const star_ref& star = board.GetStar(c);
        if (!star) continue;
        for (const direction& direction : directions) {
            if (can_drag(board, *star, direction)) {
                // A pair of specials is listed twice, once from each side.
                moves.push_back({c, c + direction.step});
            }
        }
    }
    return moves;
}

}  // namespace Game
