/*
 * Checks the hints offered to a player: the score of the best swap, the best tile for the hammer,
 * and which kind of hint comes first. Each case places a few tiles on a quiet board, takes a
 * snapshot of it and then sets the flags and the own kind on the snapshot, which is the only input
 * of the hint functions.
 */
#include <gtest/gtest.h>

#include "board/rules/hint.h"
#include "tests/support/boards.h"

namespace Game {
namespace {

struct placed {
    cell at;
    BlockKind kind;
    BlockFunct fun = BfNormal;
};

// Only what a case places can line up.
hint_snapshot snapshot(const std::vector<placed>& tiles) {
    board board = quiet_board();
    for (const placed& tile : tiles) set(board, tile.at, tile.kind, tile.fun);
    return take_snapshot(board);
}

// Two kinds that differ only by whose they are: cases make the first the player's own kind.
constexpr auto own = static_cast<BlockKind>(8);
constexpr auto other = static_cast<BlockKind>(9);

// The gap is at (3, 3). Dragging (4, 3) into it gives a line from 1 to 3; the tile above, in the
// line of four, fills it and joins both sides.
std::vector<placed> line_of_three(BlockKind kind) {
    return {{{1, 3}, kind}, {{2, 3}, kind}, {{4, 3}, kind}};
}
std::vector<placed> line_of_four(BlockKind kind) {
    return {{{1, 3}, kind}, {{2, 3}, kind}, {{4, 3}, kind}, {{3, 4}, kind}};
}

// A line of the own kind scores one more than the same line of another: 4 against 3, 8 against 7.
// A special in a line of three raises the 3 to 5 or 7. Two neighbouring specials score 30, but 0
// when both are of the own kind. While the board is busy, no move scores.
TEST(Hint, Scores) {
    struct {
        std::vector<placed> tiles;
        int expected;
    } cases[] = {
        {{}, 0},
        {line_of_three(other), 3},
        {line_of_three(own), 4},
        {line_of_four(other), 7},
        {line_of_four(own), 8},
        {{{{1, 3}, other}, {{3, 3}, other}, {{4, 3}, other, BfHorizontal}}, 5},
        {{{{1, 3}, other}, {{3, 3}, other}, {{4, 3}, other, BkVertical}}, 7},
        {{{{1, 3}, own, BfHorizontal}, {{2, 3}, other, BkSuperBomb}}, 30},
        {{{{1, 3}, own, BfHorizontal}, {{2, 3}, own, BkSuperBomb}}, 0},
    };
    for (const auto& [tiles, expected] : cases) {
        hint_snapshot board = snapshot(tiles);
        board.own_kind = own;
        EXPECT_EQ(GetBestMove(board).Score, expected);
        board.busy = true;
        EXPECT_EQ(GetBestMove(board).Score, 0);
    }
}

TEST(Hint, DragsTheTileThatMakesTheLine) {
    const tips_move best = GetBestMove(snapshot(line_of_four(own)));
    EXPECT_EQ(best.star_1, (cell{3, 4}));
    EXPECT_EQ(best.star_2, (cell{3, 3}));
}

// A usable prop comes before everything. A strong move, here 8, precedes the hammer and the
// refresh, but a weak one, here 4, is offered only when no refresh is left. The hammer is offered
// for the horizontal special, not for the vertical one, where the refresh is preferred.
TEST(Hint, Order) {
    struct {
        std::vector<placed> tiles;
        bool prop, hammer, refresh;
        hint_type expected;
    } cases[] = {
        {line_of_four(own), true, true, true, hint_type::prop},
        {line_of_four(own), false, true, true, hint_type::move},
        {{{{0, 0}, other, BfHorizontal}}, false, true, true, hint_type::sk_hammer},
        {{{{0, 0}, other, BkVertical}}, false, true, true, hint_type::sk_refresh},
        {line_of_three(own), false, true, true, hint_type::sk_refresh},
        {line_of_three(own), false, true, false, hint_type::move},
        {{}, false, true, false, hint_type::none},
    };
    for (const auto& [tiles, prop, hammer, refresh, expected] : cases) {
        hint_snapshot board = snapshot(tiles);
        board.own_kind = own;
        board.can_use_prop = prop;
        board.can_use_hammer = hammer;
        board.can_use_refresh = refresh;
        EXPECT_EQ(find_hint(board).type, expected);
    }
}

TEST(Hint, HammerTakesTheFirstOfTheBest) {
    hint_snapshot board = snapshot({{{5, 0}, own, BkLightning}, {{2, 6}, own, BkSuperBomb}, {{2, 2}, own, BkVertical}});
    // Without permission to use the hammer the score stays 0, whatever specials there are.
    EXPECT_EQ(GetBestHammer(board).Score, 0);
    board.can_use_hammer = true;
    // The bomb is chosen over the lightning, which stands in a lower row but a later column, and
    // over the vertical special in its own column.
    EXPECT_EQ(GetBestHammer(board).star, (cell{2, 6}));
    EXPECT_EQ(GetBestHammer(board).Score, 10);
}

}  // namespace
}  // namespace Game
