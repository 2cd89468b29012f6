#include "tests/board/duel.h"

namespace Game {
namespace {

// MATCHES=1000 in the environment makes a soak test of it.
int matches() {
    const char* wanted = std::getenv("MATCHES");
    return wanted ? std::atoi(wanted) : 50;
}

TEST(Match, BoardsNeverDiffer) {
    for (int seed = 1; seed <= matches(); ++seed) {
        Duel duel(seed, {.players = seed % 3 ? 2 : 4, .seat = seed % 2});
        duel.play();
        EXPECT_EQ(duel.entered_count, 1) << seed;
        if (HasFailure()) return;
    }
}

}  // namespace
}  // namespace Game
