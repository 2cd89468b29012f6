#include <gtest/gtest.h>

#include <cstdlib>

#include "tests/soak/arena.h"

namespace {

/// MATCHES=1000 in the environment plays that many instead of a few; SEED begins with another one than 1.
int fromEnvironment(const char* name, int otherwise) {
    const char* wanted = std::getenv(name);
    return wanted ? std::atoi(wanted) : otherwise;
}

struct Size {
    int seats, matches;
};

class Soak : public testing::TestWithParam<Size> {};

TEST_P(Soak, BoardsNeverDiffer) {
    const auto [seats, few] = GetParam();
    const int first = fromEnvironment("SEED", 1);
    Arena arena(2);
    for (int seed = first; seed < first + fromEnvironment("MATCHES", few); ++seed) {
        SCOPED_TRACE("seed " + std::to_string(seed));
        arena.open(seed, seats);
        ASSERT_EQ(arena.play(), "");
        for (const auto& player : arena.players) EXPECT_EQ(player.ask("entered"), std::to_string(seed - first + 1));
        ASSERT_FALSE(HasFailure());
    }
    std::cout << arena.comparisons << " comparisons\n";
}

INSTANTIATE_TEST_SUITE_P(Seats, Soak, testing::Values(Size{2, 10}, Size{4, 3}));

}  // namespace
