/*
 * Checks what specials clear, in which order they fire, and which special a match leaves behind.
 * Most tests change a quiet board, let plan_step work out one step, and compare its cells with
 * shapes built from rows and columns. Lightning targets are random, so a test replays them: a
 * second generator with the same seed makes the expected draws in the expected order. A wrong
 * firing order therefore shows up as wrong targets.
 */
#include <gtest/gtest.h>

#include "board/rules/moves.h"
#include "board/rules/step.h"
#include "tests/support/boards.h"

namespace Game {
namespace {

constexpr std::int64_t seed = 42;

// Both ends are included, so the defaults give the full seven cells.
cells row(int y, int first = 0, int last = 6) {
    cells result;
    for (int x = first; x <= last; ++x) result.add({x, y});
    return result;
}

cells column(int x, int first = 0, int last = 6) {
    cells result;
    for (int y = first; y <= last; ++y) result.add({x, y});
    return result;
}

// The targets that a lightning takes from the generator's next draws.
cells next_strike(ny_Random& random, cell from, int count = 10) {
    // The draw picks from this list, so its order must be that of cells::all without the firing
    // cell. The generator is passed by reference: a second call gives the strike that follows.
    std::vector<cell> others;
    for (cell c : cells::all()) {
        if (c != from) others.push_back(c);
    }
    cells result;
    for (cell c : random.GetRandomInList(others, count)) result.add(c);
    return result;
}

step_plan plan(const board& board, cells origins, play_type type = play_type::normal, BlockKind mover = BkUnknown) {
    // A fresh generator for each plan, so its first draw is also the first of a test's own
    // generator with this seed.
    ny_Random random(seed);
    move_state move{.play_type = type, .play_kind = mover};
    return plan_step(board, random, origins, move);
}

// Empty both for a cell that was not taken and for one that was taken without firing a lightning.
cells strike_of(const step_plan& plan, cell at) {
    for (const taken_star& taken : plan.taken) {
        if (taken.at == at) return taken.lightning;
    }
    return {};
}

TEST(Specials, HitTheirShape) {
    // The bomb reaches two steps, counted across and up together, which makes 13 cells. In the
    // corner the same shape is cut off at the edges and 6 remain.
    const cells bomb = row(3, 1, 5) | row(4, 2, 4) | row(2, 2, 4) | column(3, 1, 5);
    const cells corner_bomb = cells{{0, 0}, {0, 1}, {0, 2}, {1, 0}, {1, 1}, {2, 0}};
    const std::tuple<BlockFunct, cell, cells> cases[] = {
        {BfNormal, {3, 3}, {{3, 3}}}, {BfHorizontal, {3, 3}, row(3)},     {BkVertical, {3, 3}, column(3)},
        {BkSuperBomb, {3, 3}, bomb},  {BkSuperBomb, {0, 0}, corner_bomb},
    };
    for (const auto& [fun, at, expected] : cases) {
        board board = quiet_board();
        set(board, at, BkRed, fun);
        EXPECT_EQ(plan(board, {at}).cleared(), expected) << fun;
    }
}

// The target fires, its own kind first; the dragged tile is cleared as a plain one and fires nothing where it came
// from.
TEST(Specials, PairsFireAtTheTarget) {
    const cell from{2, 3}, to{3, 3};
    // Two line specials give the cross whatever their directions are, even when both are
    // horizontal.
    const cells cross = row(3) | column(3);
    const cells diamond = row(3, 1, 5) | row(4, 2, 4) | row(2, 2, 4) | column(3, 1, 5);
    // Two bombs clear five by five cells without the corners, 21 in all.
    const cells square = (row(1, 1, 5) | row(2, 1, 5) | row(3, 1, 5) | row(4, 1, 5) | row(5, 1, 5)) -
                         cells{{1, 1}, {5, 1}, {1, 5}, {5, 5}};
    const std::tuple<BlockFunct, BlockFunct, cells> cases[] = {
        {BfHorizontal, BfHorizontal, cross},
        {BkVertical, BkVertical, cross},
        {BfHorizontal, BkVertical, cross},
        {BkSuperBomb, BkSuperBomb, square},
        {BkSuperBomb, BfHorizontal, diamond | row(3)},
        {BkVertical, BkSuperBomb, diamond | column(3)},
    };
    // Each line runs through the target cell: a vertical special dragged from column 2 onto a bomb
    // clears column 3.
    for (const auto& [dragged, target, expected] : cases) {
        board board = quiet_board();
        set(board, from, BkRed, dragged);
        set(board, to, BkBlue, target);
        const cells origins = apply_swap(board, from, to);
        EXPECT_EQ(origins, (cells{from, to}));
        EXPECT_EQ(plan(board, origins).cleared(), expected | origins) << dragged << " onto " << target;
    }
}

TEST(Specials, LightningPairsDraw) {
    // Two lightnings strike 20 cells. One with a line special strikes 10 and adds the row or
    // column through the target.
    const cell from{2, 3}, to{3, 3};
    const std::tuple<BlockFunct, BlockFunct, int, cells> cases[] = {
        {BkLightning, BkLightning, 20, {}},
        {BkLightning, BfHorizontal, 10, row(3)},
        {BkVertical, BkLightning, 10, column(3)},
    };
    for (const auto& [dragged, target, count, also] : cases) {
        board board = quiet_board();
        set(board, from, BkRed, dragged);
        set(board, to, BkBlue, target);
        const step_plan step = plan(board, apply_swap(board, from, to));
        ny_Random random(seed);
        const cells strike = next_strike(random, to, count);
        EXPECT_EQ(strike_of(step, to), strike);
        // The draw leaves out only the target, so the dragged tile's cell may be struck or not; it
        // is cleared in either case.
        EXPECT_EQ(step.cleared(), (strike | also | cells{from, to})) << dragged << " onto " << target;
        EXPECT_FLOAT_EQ(step.delay, 1);
    }
}

// A chain is finished before the next match fires, though a lightning of the match stands in an earlier row.
TEST(Specials, ChainsDrawDepthFirst) {
    board board = quiet_board();
    // The trigger clears column 1 and so reaches the lightning at (1, 6). The matched one is in
    // row 0 and would come first if the order went by rows.
    const cell trigger{1, 3}, chained{1, 6}, matched{2, 0};
    set(board, trigger, BkRed, BkVertical);
    set(board, chained, BkRed, BkLightning);
    set(board, matched, BkRed, BkLightning);
    const step_plan step = plan(board, {trigger, matched});
    ny_Random random(seed);
    // The order of these two calls is the test itself: the chained lightning has to use the
    // earlier draws.
    EXPECT_EQ(strike_of(step, chained), next_strike(random, chained));
    EXPECT_EQ(strike_of(step, matched), next_strike(random, matched));
}

// A bomb sets off what is above it first, whatever the columns say.
TEST(Specials, BombsFireByDistanceFromTheTop) {
    board board = quiet_board();
    // Both lightnings are two steps from the bomb and inside its shape. By columns the left one
    // would fire first.
    const cell bomb{3, 3}, above{3, 5}, left{1, 3};
    set(board, bomb, BkRed, BkSuperBomb);
    set(board, above, BkRed, BkLightning);
    set(board, left, BkRed, BkLightning);
    const step_plan step = plan(board, {bomb});
    ny_Random random(seed);
    EXPECT_EQ(strike_of(step, above), next_strike(random, above));
    EXPECT_EQ(strike_of(step, left), next_strike(random, left));
}

// A row special completes four in a column: its row goes, and it stays as a column special, hit or not.
TEST(Specials, FiresAndBecomesAnother) {
    board board = quiet_board();
    // With the tile dragged to (3, 3) these make a column from 1 to 4. The lightning stands at the
    // end of row 3 to show that the special still fires along its row.
    for (int y : {1, 2, 4}) set(board, {3, y}, BkRed);
    set(board, {2, 3}, BkRed, BfHorizontal);
    set(board, {6, 3}, BkGreen, BkLightning);
    const star_ref special = board.GetStar(2, 3);
    const cells origins = apply_swap(board, {2, 3}, {3, 3});
    // Only the dragged tile lines up; the one it changed places with starts nothing.
    ASSERT_EQ(origins, (cells{{3, 3}}));
    const step_plan step = plan(board, origins, play_type::normal, BkRed);

    ny_Random random(seed);
    const cells strike = next_strike(random, {6, 3});
    EXPECT_EQ(step.made(), (cells{{3, 3}}));
    // The row has 7 cells, the column adds 3, and the strike adds those of its 10 that are not
    // among them. The special that stays is not cleared but still earns its point.
    const cells taken = row(3) | column(3, 1, 4) | strike;
    EXPECT_EQ(step.cleared(), taken - step.made());
    EXPECT_EQ(step.points, taken.size());
    clear_step(board, step);
    // The same tile object stays on the board with a new function, so pointers held elsewhere
    // remain good.
    EXPECT_EQ(board.GetStar(3, 3), special);
    EXPECT_EQ(special->fun, BkVertical);
    EXPECT_TRUE(special->special_dList.empty());
    drawn_tiles source(random);
    const step_fall fall = fall_step(board, step, source);
    // The two cells below it in the match were cleared, so the kept special falls and counts among
    // the moved tiles.
    EXPECT_TRUE(fall.moved.has(special->pos()));
}

// Five in one line win over everything, then two crossing lines of three or more, then four in a
// line, whose direction sets the special. An arm of two does not count: a row of four with one
// tile above it is still a row of four.
TEST(Shapes, OfTheLinesThroughTheMovedTile) {
    const cell at{3, 3};
    const std::tuple<cells, BlockFunct> cases[] = {
        {row(3, 2, 4), BfNormal},
        {row(3, 2, 5), BfHorizontal},
        {column(3, 1, 4), BkVertical},
        {row(3, 1, 5), BkLightning},
        {column(3, 1, 5) | row(3, 3, 5), BkLightning},
        {row(3, 1, 3) | column(3, 3, 5), BkSuperBomb},
        {row(3, 2, 5) | column(3, 1, 3), BkSuperBomb},
        {row(3, 2, 5) | column(3, 3, 4), BfHorizontal},
        // Six tiles in two rows, but only one line of three through the moved one.
        {row(3, 2, 4) | row(4, 2, 4), BfNormal},
    };
    for (const auto& [reds, expected] : cases) {
        board board = quiet_board();
        // The quiet board's own reds are recoloured first; one beside the shape would lengthen a
        // line and change the result.
        for (cell c : cells::all()) {
            if (board.GetStar(c)->kind == BkRed) board.GetStar(c)->kind = BkUnknown;
        }
        for (cell c : reds) board.GetStar(c)->kind = BkRed;
        const step_plan step = plan(board, CheckDestroy(board, {at}));
        // BfNormal in the table means that no special appears. The ASSERT also protects the access
        // to the first one.
        ASSERT_EQ(step.specials.size(), expected == BfNormal ? 0 : 1) << expected;
        if (!step.specials.empty()) {
            EXPECT_EQ(step.specials[0].fun, expected);
        }
    }
}

// Two fallen tiles of one group pass with the same shape: the smaller column wins, and there is one special only.
TEST(Shapes, OneSpecialForEachGroup) {
    board board = quiet_board();
    for (int x = 1; x <= 4; ++x) board.GetStar(x, 3)->kind = BkUnknown;
    // Both tiles lie in the same line of four. The later column is named first, so the result
    // cannot come from the order of the origins.
    const step_plan step = plan(board, CheckDestroy(board, {{4, 3}, {2, 3}}));
    ASSERT_EQ(step.specials.size(), 1);
    EXPECT_EQ(step.specials[0].at, (cell{2, 3}));
    // The region is the whole line, not only the cells on one side of the chosen tile.
    EXPECT_EQ(step.specials[0].region, row(3, 1, 4));
}

TEST(Moves, PropsEarnNothingAndOnlyTheFirstSpecialAddsAMove) {
    for (play_type type : {play_type::normal, play_type::prop}) {
        const bool earns = type == play_type::normal;
        // Made outside the inner loop, because it remembers that the extra move was already given.
        // The second match, on a fresh board, must then add none.
        move_state move{.play_type = type, .play_kind = BkRed};
        ny_Random random(seed);
        for (bool first : {true, false}) {
            board board = quiet_board();
            for (int x = 1; x <= 4; ++x) board.GetStar(x, 2)->kind = BkRed;
            const step_plan step = plan_step(board, random, CheckDestroy(board, {{2, 2}}), move);
            EXPECT_EQ(step.extra_move, earns && first);
            EXPECT_EQ(step.energy, earns ? 4 : 0);
            // The half second of delay comes with the extra move, so later specials and props go
            // without it.
            EXPECT_FLOAT_EQ(step.delay, earns && first ? 0.5f : 0.0f);
        }
        // Points are counted for props as well: two matches of four tiles make 8.
        EXPECT_EQ(move.all_socre, 8);
    }
}

}  // namespace
}  // namespace Game
