/*
 * Chooses lines between tiles of equal colour and paints them, then builds the stage in which one
 * special goes off. The first stage walks the board and hands each pair of ends to paint_line,
 * which adds aims, changes and cells to the play. The play's `moved` cells also serve as the
 * record of what is taken, so later lines keep clear of earlier ones. Nothing here alters the
 * board; the plays only describe what is to be done.
 */
#include <algorithm>

#include "board/rules/props/choices.h"

namespace Game {
namespace props {
namespace {

// The length counts both ends: four steps of {0, 1} from (2, 1) end at (2, 4).
struct line {
    cell step;
    int length;
};
// The order is the preference: four before three, and upwards before to the right.
constexpr line lines[] = {{{0, 1}, 4}, {{1, 0}, 4}, {{0, 1}, 3}, {{1, 0}, 3}};

cell end_of(cell start, const line& line) {
    return {start.x + line.step.x * (line.length - 1), start.y + line.step.y * (line.length - 1)};
}

/// From the lower or left end to the other.
cells line_between(cell from, cell to) {
    // Yields nothing when `from` lies above or to the right of `to`, so callers must sort the ends
    // first.
    cells result;
    for (cell c : cells::all()) {
        if (c.x >= from.x && c.x <= to.x && c.y >= from.y && c.y <= to.y) result.add(c);
    }
    return result;
}

}  // namespace

/// A line for each of four colours, between two tiles that have it.
prop_play punk_boy(const board& board, ny_Random&, cell) {
    prop_play play{.kind = PkSrPunkBoy};
    std::vector<BlockKind> open = {BkBlue, BkGreen, BkOrange, BkPurple};
    for (cell start : cells::all()) {
        const BlockKind kind = board.GetStar(start)->kind;
        if (play.moved.has(start) || std::ranges::find(open, kind) == open.end()) continue;
        // The first line that fits decides, even when a part of it is taken.
        const auto found = std::ranges::find_if(lines, [&](const line& line) {
            const star_ref& end = board.GetStar(end_of(start, line));
            // The end may lie beyond the edge, hence the test for an empty reference before its
            // colour is read.
            return end && end->kind == kind;
        });
        if (found == std::end(lines)) continue;
        const cell end = end_of(start, *found);
        // The colour stays open here, so a later tile of it can still start a line.
        if (!(line_between(start, end) & play.moved).empty()) continue;
        std::erase(open, kind);
        paint_line(board, play, start, end);
    }
    return play;
}

}  // namespace props

void paint_line(const board& board, prop_play& play, cell from, cell to) {
    // Read before the ends are sorted, because the colour belongs to `from`, which may be the
    // higher end.
    const BlockKind kind = board.GetStar(from)->kind;
    const cell low{std::min(from.x, to.x), std::min(from.y, to.y)},
        high{std::max(from.x, to.x), std::max(from.y, to.y)};
    const cells painted = props::line_between(low, high);
    play.aims.push_back(low);
    play.aims.push_back(high);
    play.moved |= painted;
    for (cell c : painted) {
        star_face face = board.GetStar(c)->face();
        // The exchange paints the copied face and returns the old colour, so tiles that had the
        // right one already get no change, though they do count as moved.
        if (std::exchange(face.kind, kind) != kind) play.changes.push_back({c, face});
    }
}

prop_play fire_special(const board& board, cell chosen) {
    return {.kind = PkSrPunkBoy,
            .aims = props::where(board, [=](const game_star& star) { return star.special() || star.pos() == chosen; }),
            .second_stage = true,
            .hit = {chosen}};
}

std::optional<prop_play> draw_special(const board& board, ny_Random& random) {
    const std::vector<cell> specials = props::where(board, [](const game_star& star) { return star.special(); });
    // Without specials no draw is made.
    if (specials.empty()) return std::nullopt;
    return fire_special(board, random.elementOf(specials));
}

}  // namespace Game
