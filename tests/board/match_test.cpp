/*
 * Plays whole matches against the server's robots and relies on Duel::play to compare the two
 * sides whenever the game is quiet. One test has slow lines and no fault, and must get by with a
 * single entering. The other breaks the connection after the first swap in several ways, and the
 * session must enter again and still finish in agreement.
 */
#include "tests/board/duel.h"

namespace Game {
namespace {

// Over slow lines. The soak test plays many more, on fast ones.
TEST(Match, BoardsNeverDiffer) {
    std::set<GameCommon::PropsKind> used;
    for (int seed = 1; seed <= 54; ++seed) {
        // Every third match has four players, and the latency runs from 30 to 230 ms.
        Duel duel(seed, {.players = seed % 3 ? 2 : 4, .seat = seed % 2, .latency = 30 + 50 * (seed % 5)});
        duel.play();
        EXPECT_EQ(duel.entered_count, 1) << seed;
        // An ASSERT inside play leaves play alone, so the loop has to stop by itself.
        if (HasFailure()) return;
        used.merge(duel.used_props);
    }
    EXPECT_EQ(used.size(), all_props().size());
}

struct Fault {
    const char* name;
    std::function<void(Duel&)> strike;
};

const Fault faults[] = {
    {"a late answer",
     [](Duel& duel) {
         // Letters keep their order, so later ones wait behind the held ones even when the delay
         // is gone.
         duel.extra_delay = 9000;
         duel.run(8);
         duel.extra_delay = 0;
     }},
    {"a lost answer",
     [](Duel& duel) {
         // The swap is still on its way to the server, so its answer falls into this deaf second.
         duel.deaf = true;
         duel.run(1);
         duel.deaf = false;
     }},
    {"a lost connection",
     [](Duel& duel) {
         duel.deaf = true;
         duel.run(15);
         duel.deaf = false;
         GamePart::EnterRoom();
     }},
    {"more messages than frames", [](Duel& duel) { duel.freeze(60); }},
    {"a while in the background",
     [](Duel& duel) {
         // Cleared first and deaf meanwhile, so the match's messages don't reach a session without
         // a game.
         GamePart::ClearGame();
         duel.deaf = true;
         duel.freeze(20);
         duel.deaf = false;
         GamePart::EnterRoom();
     }},
};

TEST(Match, FindsBackFromEveryFault) {
    for (const Fault& fault : faults) {
        for (int seed = 1; seed <= 10; ++seed) {
            SCOPED_TRACE(std::string(fault.name) + ", seed " + std::to_string(seed));
            Duel duel(seed, {.players = seed % 3 ? 2 : 4, .seat = seed % 2});
            duel.swapOnce();
            fault.strike(duel);
            duel.play();
            // The first entering and at least one more to recover.
            EXPECT_GT(duel.entered_count, 1);
            if (HasFailure()) return;
        }
    }
}

}  // namespace
}  // namespace Game
