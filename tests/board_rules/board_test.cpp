/*
 * Checks the board rules by playing them: swaps, the move finder, refills, shuffles and colour
 * groups. The random tests start from a dealt board and draw their deals and choices from one
 * seeded ny_Random, so a failure comes back on the next run. The fixed cases start from
 * quiet_board, on which no move is possible, and change a few tiles. Boards hold their tiles by
 * shared pointer, so a trial that must not disturb its board works on a copy with tiles of its
 * own.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "board/rules/moves.h"
#include "board/rules/shuffle.h"
#include "board/rules/step.h"
#include "tests/support/boards.h"

namespace Game {
namespace {

// Makes a new tile for each cell. Sharing the pointers would let a move on the copy change the
// tiles of the original.
board copy(const board& original) {
    board result;
    for (cell c : cells::all()) result.place(c, std::make_shared<game_star>(*original.GetStar(c)));
    return result;
}

board dealt(ny_Random& random) {
    board result;
    deal_board(result, random);
    return result;
}

// A temporary function of BfUnknown is stored as BfNormal and, like BfNormal, leaves the own
// function showing. Any other one replaces it: BkVertical with a temporary BkLightning shows
// BkLightning in both fields.
TEST(Star, TemporaryKindTakesThePlaceOfTheOwn) {
    const std::tuple<BlockFunct, BlockFunct, BlockFunct, BlockFunct> cases[] = {
        {BfUnknown, BfUnknown, BfNormal, BfNormal},
        {BkVertical, BkLightning, BkLightning, BkLightning},
        {BkVertical, BfNormal, BkVertical, BfNormal},
    };
    for (const auto& [fun, temporary, shown, kept] : cases) {
        const game_star star({1, 2}, BkRed, fun, temporary);
        EXPECT_EQ(star.fun, shown);
        EXPECT_EQ(star.tempFun, kept);
    }
}

TEST(Swap, RefusedLeavesTheBoard) {
    const std::pair<cell, cell> cases[] = {
        {{3, 3}, {4, 3}},                                             // nothing lines up
        {{3, 3}, {3, 3}},  {{3, 3}, {4, 4}}, {{2, 3}, {4, 3}},        // no neighbours
        {{0, 0}, {-1, 0}}, {{6, 6}, {6, 7}}, {{-5, 900}, {-5, 901}},  // off the board
    };
    board board = quiet_board();
    set(board, {4, 3}, BkRed, BkLightning);  // one special and a plain tile are no pair
    // Taken after the special is set, so that each refused swap is compared with the board it was
    // tried on.
    const auto before = board.Stars_7x7;
    for (const auto& [from, to] : cases) {
        EXPECT_TRUE(apply_swap(board, from, to).empty()) << from.x << "," << from.y << " > " << to.x << "," << to.y;
        EXPECT_EQ(board.Stars_7x7, before);
        // The tile's own record of its cell is checked as well, since a swap has to change both
        // the grid and the tile.
        EXPECT_EQ(board.GetStar(3, 3)->pos(), (cell{3, 3}));
    }
}

// The move finder knows exactly the swaps that the rules accept.
TEST(Moves, FinderAgreesWithTheRules) {
    ny_Random random(1);
    for (int round = 0; round < 200; ++round) {
        board board = dealt(random);
        // RangeInt leaves out its upper bound: this places 0 to 5 bombs, on columns and rows 0 to
        // 6. Two may fall on one cell.
        for (int i = random.RangeInt(0, 6); i > 0; --i) {
            board.GetStar(random.RangeInt(0, 7), random.RangeInt(0, 7))->fun = BkSuperBomb;
        }
        const auto moves = possible_moves(board);
        // The finder may list a pair in either direction, so both are looked up.
        const auto known = [&](cell from, cell to) {
            return std::ranges::count(moves, swap_move{from, to}) + std::ranges::count(moves, swap_move{to, from}) > 0;
        };
        for (cell from : cells::all()) {
            // Right and up are enough to reach each pair of neighbours once. From column or row 6
            // the second cell is off the board, which must be refused and unlisted too.
            for (cell to : {from + cell{1, 0}, from + cell{0, 1}}) {
                // An accepted swap changes the board, so each trial needs a fresh copy. The type
                // is qualified because the local variable hides its name.
                Game::board trial = copy(board);
                EXPECT_EQ(!apply_swap(trial, from, to).empty(), known(from, to));
            }
        }
        EXPECT_EQ(check_can_move(board).has_value(), !moves.empty());
    }
}

TEST(Moves, SpecialsSideBySideAreNoDeadlock) {
    board board = quiet_board();
    // The specials below keep the kind of the tile they replace, so no line becomes possible and
    // only the pair itself can count as a move. One special alone is still a deadlock.
    EXPECT_FALSE(check_can_move(board));
    set(board, {3, 3}, board.GetStar(3, 3)->kind, BkLightning);
    EXPECT_FALSE(check_can_move(board));
    set(board, {3, 4}, board.GetStar(3, 4)->kind, BfHorizontal);
    EXPECT_EQ(check_can_move(board), (cell{3, 3}));
}

// Whatever is played, a move ends on a full board without lines, and each tile knows its cell.
TEST(Moves, EndOnAQuietBoard) {
    ny_Random random(20220817);
    board board = dealt(random);
    for (int round = 0; round < 3000; ++round) {
        const auto moves = possible_moves(board);
        // A board without moves is shuffled and costs a round. Otherwise resolve would be given no
        // origins and the check for steps would fail.
        if (moves.empty()) {
            reshuffle(board, random);
            continue;
        }
        const swap_move move = random.elementOf(moves);
        move_state state;
        const auto steps = resolve(board, random, apply_swap(board, move.from, move.to), state);
        // These are ASSERTs because the rounds share one board: after one bad move the later ones
        // would only repeat the failure.
        ASSERT_FALSE(steps.empty());
        ASSERT_TRUE(CheckDestroy(board, cells::all()).empty());
        for (cell c : cells::all()) ASSERT_EQ(board.GetStar(c)->pos(), c);
    }
}

TEST(Refill, TakesTheQueuedTilesInOrder) {
    board board = quiet_board();
    // With cells 0 and 5 empty, tiles 1 to 4 drop by one and tile 6 drops by two to row 4. Rows 5
    // and 6 are left for the queue, red first. Each cell of the column thus receives a tile that
    // moved.
    board.take({2, 0});
    board.take({2, 5});
    for (BlockKind kind : {BkRed, BkBlue}) board.Stars_7xN[2].push_back(std::make_shared<game_star>(cell{2, 9}, kind));
    queued_tiles source(board);
    const step_fall fall = check_empty(board, cells::all(), source);
    EXPECT_TRUE(fall.complete);
    EXPECT_EQ(board.GetStar(2, 5)->kind, BkRed);
    EXPECT_EQ(board.GetStar(2, 6)->kind, BkBlue);
    EXPECT_EQ(fall.moved, cells::column(2));
    EXPECT_FLOAT_EQ(fall.longest, 0.59f);

    // Nothing was queued for column 3, so its gap cannot be filled and the fall reports itself
    // incomplete.
    board.take({3, 3});
    EXPECT_FALSE(check_empty(board, cells::all(), source).complete);
}

TEST(Shuffle, KeepsTheTilesAndIsPlayable) {
    ny_Random random(3);
    for (int round = 0; round < 50; ++round) {
        board board = dealt(random);
        ASSERT_TRUE(playable(board));
        const auto stars = [&] {
            std::vector<star_ref> list;
            for (cell c : cells::all()) list.push_back(board.GetStar(c));
            // Sorting the pointers removes the order of the cells, so the comparison asks only
            // whether the same tile objects are still there.
            std::ranges::sort(list);
            return list;
        };
        const auto before = stars();
        reshuffle(board, random);
        EXPECT_TRUE(playable(board));
        EXPECT_EQ(stars(), before);
    }
}

face_grid faces(const board& board) {
    face_grid result;
    for (cell c : cells::all()) {
        const star_ref& star = board.GetStar(c);
        result[c] = {star->fun, star->tempFun, star->kind};
    }
    return result;
}

TEST(Shuffle, ArrangesTheOwnTilesToTheWantedBoard) {
    ny_Random random(4);
    board own = dealt(random);
    own.GetStar(1, 1)->fun = BkLightning;
    // The copy is shuffled with equal tiles, so the wanted faces can be met exactly by the own
    // ones.
    board server = copy(own);
    reshuffle(server, random);
    face_grid wanted = faces(server);
    wanted[0][0].tempFun = BfUnknown;  // unset on the wire

    const mixed_board mixed = arrange(own, wanted, random);
    ASSERT_EQ(mixed.error, mix_error::none);
    cells used;
    for (cell c : cells::all()) {
        const game_star& star = *mixed.grid[c];
        EXPECT_EQ(star.kind, server.GetStar(c)->kind);
        EXPECT_EQ(star.fun, server.GetStar(c)->fun);
        // A tile used twice would report one cell twice and leave this set short of the full
        // board.
        used.add(star.pos());
    }
    EXPECT_EQ(used, cells::all());

    // No own tile has this face at all, which is a different error from having too few of it.
    wanted[0][0].fun = BkSuperBomb;
    EXPECT_EQ(arrange(own, wanted, random).error, mix_error::unknown_face);
    // The own board has a single lightning of this kind and another cell already wants it, so a
    // second one cannot be supplied.
    wanted[0][0] = {BkLightning, BfNormal, own.GetStar(1, 1)->kind};
    EXPECT_EQ(arrange(own, wanted, random).error, mix_error::too_few);
}

TEST(Group, OneColourAmongTheGivenCells) {
    board board = quiet_board();
    for (cell c : {cell{1, 1}, {1, 2}, {2, 2}, {4, 2}}) set(board, c, BkUnknown);
    const cells three{{1, 1}, {1, 2}, {2, 2}};
    EXPECT_EQ(get_nearby_samekind_in_list(board, {1, 1}, cells::all()), three);
    // The start need not be among the given cells: its neighbours are still found, and only the
    // start is left out of the result.
    EXPECT_EQ(get_nearby_samekind_in_list(board, {1, 1}, cells::all() - cells{{1, 1}}), (cells{{1, 2}, {2, 2}}));
    // The tile at (4, 2) touches no other of its kind, and a lone tile gives an empty group, not
    // itself.
    EXPECT_TRUE(get_nearby_samekind_in_list(board, {4, 2}, cells::all()).empty());
    EXPECT_EQ(SameKind_nearby(board, {2, 2}), three);

    cells map = cells::all();
    EXPECT_EQ(get_nearby_samekind_in_map(board, {1, 1}, map), three);
    // The map variant removes the group it finds from the map, so a scan over what remains does
    // not meet it again.
    EXPECT_EQ(map, cells::all() - three);
}

}  // namespace
}  // namespace Game
