#include <algorithm>

#include "board/rules/props/choices.h"

namespace Game::props {
namespace {

constexpr cell directions[] = {{0, 1}, {1, 0}, {0, -1}, {-1, 0}};

board copy_of(const board& original) {
    board copy;
    for (cell c : cells::all()) copy.place(c, std::make_shared<game_star>(*original.GetStar(c)));
    return copy;
}

}  // namespace

/// Swaps whatever lines up three. A swapped tile, and what lies on its line, is spent: it moves no more, but may still
/// complete another one's line.
prop_play owl(const board& original, ny_Random&, cell) {
    prop_play play{.kind = PkOwl};
    board board = copy_of(original);
    cells free = cells::all();
    for (cell from : cells::all()) {
        if (!free.has(from)) continue;
        const auto step = std::ranges::find_if(
            directions, [&](cell way) { return free.has(from + way) && makes_line(board, from, way); });
        if (step == std::end(directions)) continue;
        const cell to = from + *step;
        board.exchange(from, to);
        play.swaps.push_back({from, to});
        play.moved |= {from, to};
        CheckDestroy(board, {from, to});
        for (cell c : {from, to}) free -= board.GetStar(c)->destroy_list | cells{c};
    }
    return play;
}

}  // namespace Game::props
