/*
 * Makes boards that can be played: dealt from new tiles, mixed from the board's own, or matched to
 * a wanted layout. Dealing and mixing change the board and repeat until `playable` accepts it, and
 * a mix that keeps failing ends in a deal. `arrange` leaves the board alone and returns a grid
 * that shares its tiles, picked by face and then passed through `recheckStars`.
 */
#include "board/rules/shuffle.h"

#include <map>

#include "board/rules/moves.h"
#include "board/rules/step.h"

namespace Game {
namespace {

constexpr int most_mixes = 1000;

// An unknown function counts as plain, so that faces from both sources compare equal in `arrange`.
BlockFunct known(BlockFunct fun) {
    return fun == BfUnknown ? BfNormal : fun;
}

star_face face_of(const game_star& star) {
    return {known(star.fun), known(star.tempFun), star.kind};
}

// Dereferences each cell it visits, so the grid must be full; `arrange` calls `recheckStars` only
// after filling it.
template <class Wanted>
star_ref* find(star_grid& grid, Wanted wanted) {
    for (cell c : cells::all()) {
        if (wanted(*grid[c])) return &grid[c];
    }
    return nullptr;
}

/// A tile that would keep its cell trades places with another of the same face, so that it is seen to move.
void recheckStars(star_grid& grid) {
    // Plain pointers name the tiles, because the swaps below move them and a remembered cell would
    // go stale. `pos()` still gives the old cell, as the new grid has not been put on the board.
    std::vector<const game_star*> staying;
    for (cell c : cells::all()) {
        if (grid[c]->pos() == c) staying.push_back(grid[c].get());
    }
    for (const game_star* star : staying) {
        star_ref* own = find(grid, [&](const game_star& other) { return &other == star; });
        star_ref* twin =
            find(grid, [&](const game_star& other) { return &other != star && face_of(other) == face_of(*star); });
        // A tile whose face nobody shares has no twin and keeps its cell.
        if (twin) std::swap(*own, *twin);
    }
}

}  // namespace

bool playable(const board& board) {
    return CheckDestroy(board, cells::all()).empty() && check_can_move(board).has_value();
}

// Redraws a single cell until it completes no line with the tiles already laid, and starts over
// only if the full board offers no move.
void deal_board(board& board, ny_Random& random) {
    drawn_tiles source(random);
    do {
        board.Stars_7x7 = {};
        for (cell c : cells::all()) {
            do {
                board.place(c, source.next(c.x));
            } while (!CheckDestroy(board, {c}).empty());
        }
    } while (!playable(board));
}

void reshuffle(board& board, ny_Random& random) {
    for (int mix = 0; mix < most_mixes; ++mix) {
        counted<star_ref, cell_count> stars;
        // All tiles are lifted before the first is put back, so no placement overwrites a tile
        // still waiting.
        for (cell c : cells::all()) stars[c.index()] = board.take(c);
        random.RandomArray(stars);
        for (cell c : cells::all()) board.place(c, std::move(stars[c.index()]));
        if (playable(board)) return;
    }
    deal_board(board, random);
}

// Equal tiles are shuffled within their face, so chance decides which of them goes where. With
// three tiles of a face on the board and four wanted, the fourth finds an empty list and gives
// `too_few`; a face the board lacks gives `unknown_face`. Either error returns an empty grid.
mixed_board arrange(const board& board, const face_grid& wanted, ny_Random& random) {
    std::map<star_face, std::vector<star_ref>> stars;
    for (cell c : cells::all()) {
        if (const star_ref& star = board.GetStar(c)) stars[face_of(*star)].push_back(star);
    }
    for (auto& [face, list] : stars) random.RandomList(list);

    mixed_board result;
    for (cell c : cells::all()) {
        const star_face& face = wanted[c];
        const auto list = stars.find({known(face.fun), known(face.tempFun), face.kind});
        if (list == stars.end()) return {{}, mix_error::unknown_face};
        if (list->second.empty()) return {{}, mix_error::too_few};
        result.grid[c] = std::move(list->second.back());
        list->second.pop_back();
    }
    recheckStars(result.grid);
    return result;
}

}  // namespace Game
