/*
 * Works out what the specials among matched tiles hit, chain reactions included. `RunSpecial2`
 * starts `fire` on each matched cell; `fire` asks `targets_of` for the cells, notes them on the
 * tile and then follows them to further specials. The notes on the tiles double as the mark that
 * one has fired, so a run changes tiles although the board is const. Lightning draws from the
 * generator on the way, so the order of the walk decides which numbers it gets.
 */
#include "board/rules/special.h"

#include <span>

namespace Game {
namespace {

// The largest lists are a double bomb and a double lightning, with 20 cells each; a row with a
// column has 12.
constexpr int most_targets = 20;
using targets = short_list<cell, most_targets>;  // in the order in which they fire

// The cells within two steps of the centre, counted along rows and columns; the centre is left
// out. The doubled bomb below covers a 5 by 5 square without its corners and centre.
constexpr cell bomb[] = {{0, 2}, {-1, 1}, {0, 1},   {1, 1},  {-2, 0}, {-1, 0},
                         {1, 0}, {2, 0},  {-1, -1}, {0, -1}, {1, -1}, {0, -2}};
constexpr cell two_bombs[] = {{-1, 2}, {0, 2},  {1, 2},  {-2, 1},  {-1, 1}, {0, 1},   {1, 1},
                              {2, 1},  {-2, 0}, {-1, 0}, {1, 0},   {2, 0},  {-2, -1}, {-1, -1},
                              {0, -1}, {1, -1}, {2, -1}, {-1, -2}, {0, -2}, {1, -2}};

void add_row(targets& list, cell at) {
    for (int x = 0; x < board_size; ++x) {
        if (x != at.x) list.push_back({x, at.y});
    }
}

void add_column(targets& list, cell at) {
    for (int y = 0; y < board_size; ++y) {
        if (y != at.y) list.push_back({at.x, y});
    }
}

void add_around(targets& list, cell at, std::span<const cell> offsets) {
    for (cell offset : offsets) {
        if ((at + offset).on_board()) list.push_back(at + offset);
    }
}

/// Drawn among the 48 other cells, but struck in board order.
void add_lightning(targets& list, cell at, ny_Random& random, int count) {
    std::array<int, most_targets> places;
    const auto chosen = std::span(places).first(static_cast<std::size_t>(count));
    random.chooseIndices(cell_count - 1, chosen);
    // Drawing from one cell fewer and shifting the upper part skips the tile itself. With `at` at
    // index 10, places 0 to 9 stay and 10 to 47 become 11 to 48.
    for (int place : chosen) list.push_back(cell::at(place + (place >= at.index())));
}

// A pair of line specials hits row and column, the row first whichever of the two it is. The order
// of the list is the order in which `fire` follows the targets, so changing it changes later
// lightning draws.
targets targets_of(BlockFunct fun, bool pair, cell at, ny_Random& random) {
    targets list;
    switch (fun) {
        case BfHorizontal:
            add_row(list, at);
            if (pair) add_column(list, at);
            break;
        case BkVertical:
            if (pair) add_row(list, at);
            add_column(list, at);
            break;
        case BkSuperBomb:
            add_around(list, at, pair ? std::span<const cell>(two_bombs) : bomb);
            break;
        case BkLightning:
            if (!pair) random.Print("闪电前");
            add_lightning(list, at, random, pair ? 20 : 10);
            if (!pair) random.Print("闪电后");
            break;
        default:
            break;
    }
    return list;
}

/// Depth first: a special hits all its targets before the first of them fires.
void fire(const board& board, cell at, ny_Random& random, cells& hit) {
    const star_ref& star = board.GetStar(at);
    // A filled `special_dList` means that this tile has fired. Without this test two specials in
    // each other's range would set each other off forever.
    if (!star || !star->special_dList.empty()) return;
    // Two equal functions fire once as a stronger one; two different ones fire one after the
    // other, the first with its whole chain. Two plain ones also count as a pair, but are skipped
    // below.
    const bool pair = star->fun == star->fun2;
    for (BlockFunct fun : {star->fun, pair ? BfNormal : star->fun2}) {
        if (fun <= BfNormal) continue;
        const targets list = targets_of(fun, pair, at, random);
        cells struck;
        // Cells without a tile are left out of the hits, so callers may dereference each cell they
        // get back.
        for (cell c : list) {
            if (board.GetStar(c)) struck.add(c);
        }
        if (fun == BkLightning) star->light_dList = struck;
        // Must be noted before the recursion below, which relies on it to stop.
        star->special_dList |= struck;
        hit |= struck;
        for (cell c : list) fire(board, c, random, hit);
    }
}

}  // namespace

float effect_time(BlockFunct fun) {
    return fun == BkLightning ? 1.0f : fun > BfNormal ? 0.5f : 0.0f;
}

float effect_time(const game_star& star) {
    // A tile with two functions lasts as long as the slower one: lightning with a row blast takes
    // 1 second, not 1.5.
    return std::max(effect_time(star.fun), effect_time(star.fun2));
}

cells RunSpecial2(const board& board, cells matched, ny_Random& random) {
    cells hit;
    for (cell c : matched) fire(board, c, random, hit);
    return hit;
}

}  // namespace Game
