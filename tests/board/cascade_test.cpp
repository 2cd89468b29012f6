/*
 * Plays the same move twice and compares the outcomes: once straight through the rules with
 * resolve, once through the session's logic, frame by frame. Both sides start from equal boards
 * and equal random generators, so boards, draws, steps and scores must agree.
 */
#include "board/rules/moves.h"
#include "board/rules/shuffle.h"
#include "board/session/test_logic.h"
#include "tests/board/duel.h"
#include "tests/support/boards.h"

namespace Game {
namespace {

// Plain tiles and some specials.
board random_board(std::int64_t seed) {
    board result;
    ny_Random random(seed);
    deal_board(result, random);
    // Up to seven specials, as RangeInt leaves out its upper bound. A tile drawn twice keeps the
    // later one.
    for (int i = random.RangeInt(0, 8); i > 0; --i) {
        result.GetStar(cell::at(random.RangeInt(0, cell_count)))->fun =
            static_cast<BlockFunct>(random.RangeInt(BfHorizontal, BkLightning + 1));
    }
    return result;
}

TEST(Cascade, PlayedThroughTheHubEqualsTheRules) {
    Duel duel(1, {});
    duel.swapOnce();
    GamePart::ClearGame();
    GamePart::Round_Uid = Duel::own_uid;
    for (int seed = 1; seed <= 300; ++seed) {
        board expected = random_board(seed);
        GamePart::board = random_board(seed);
        const std::vector<swap_move> moves = possible_moves(expected);
        const swap_move played = moves.at(static_cast<std::size_t>(seed) % moves.size());
        // Every fifth seed is played as a prop.
        const play_type type = seed % 5 ? play_type::normal : play_type::prop;

        ny_Random random(seed, seed % 100);
        move_state move{.play_type = type, .play_kind = GamePart::UserKind(Duel::own_uid)};
        const auto steps = resolve(expected, random, apply_swap(expected, played.from, played.to), move);

        // Must be given the same two values as random above, or the refilled tiles differ.
        ny_Random::gameRandom = ny_Random(seed, seed % 100);
        game_logic2& logic = GamePart::LOGIC;
        logic.queue_destroy = apply_swap(GamePart::board, played.from, played.to);
        logic.reset_logic(type);
        logic.runDestroy();
        // Ends when the cascade is over; the limit of 10,000 frames keeps a stuck one from hanging
        // the test.
        for (int i = 0; i < 10000 && test_logic::is_checking; ++i) nyFramework::ny_update::Step(Duel::frame);

        ASSERT_EQ(board_text(GamePart::board), board_text(expected)) << seed;
        EXPECT_EQ(ny_Random::gameRandom.count(), random.count());
        EXPECT_EQ(logic.move.count, static_cast<int>(steps.size()));
        EXPECT_EQ(logic.move.all_socre, move.all_socre);
        // LOGIC is shared by all seeds.
        logic.Clear();
    }
}

}  // namespace
}  // namespace Game
