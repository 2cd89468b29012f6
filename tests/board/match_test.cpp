#include "tests/board/duel.h"

namespace Game {
namespace {

TEST(Match, BoardsNeverDiffer) {
    for (int seed = 1; seed <= 20; ++seed) {
        Duel duel(seed, {.players = seed % 3 ? 2 : 4, .seat = seed % 2});
        duel.play();
        EXPECT_EQ(duel.entered_count, 1) << seed;
        if (HasFailure()) return;
    }
}

}  // namespace
}  // namespace Game
