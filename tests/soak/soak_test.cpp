/*
 * Plays matches with several clients in an Arena and expects their boards to agree; an empty
 * string from play means that it has nothing to report. The parameterised suite merely delays
 * requests and allows no client to ask for the match's state twice. The tests with faults strike
 * at connections, replies and frames, and there a client has to ask again and come back to an
 * equal board. SEED and MATCHES from the environment choose which matches are played and how many.
 */
#include <gtest/gtest.h>

#include "board/rules/timings.h"
#include "localserver/game/matches.h"
#include "tests/soak/arena.h"
#include "tests/soak/environment.h"

namespace {

using localserver::Fault;

struct Table {
    int clients, seats;
    unsigned matches;
    friend std::ostream& operator<<(std::ostream& out, const Table& table) {
        return out << table.clients << " clients on " << table.seats << " seats";
    }
};

/// Requests take their time to the server, in each match another one.
void slowDown(Arena& arena, int milliseconds) {
    // The orders of the previous match would otherwise go on, since they are good for a million
    // requests.
    arena.server->faults().clear();
    constexpr int always = 1'000'000;
    for (const char* request :
         {"MsBlockMoveReq", "MsUsePropsReq", "MsUseSkillReq", "MsCheckDeadlockReq", "KRoomEnterReq"})
        arena.server->faults().order(
            {.on = request, .how = Fault::How::late, .amount = milliseconds, .times = milliseconds ? always : 0});
}

class Soak : public testing::TestWithParam<Table> {};

TEST_P(Soak, BoardsNeverDiffer) {
    const Table table = GetParam();
    const unsigned first = fromEnvironment("SEED", 1);
    Arena arena(table.clients);
    for (unsigned seed = first; seed < first + fromEnvironment("MATCHES", table.matches); ++seed) {
        SCOPED_TRACE("seed " + std::to_string(seed));
        // The seeds 1, 2, 3 and 4 give 100, 200, 300 and 0 milliseconds.
        slowDown(arena, static_cast<int>(seed % 4) * 100);
        arena.open(seed, table.seats);
        ASSERT_EQ(arena.play(), "");
        ASSERT_EQ(arena.comparedTurns.size(), static_cast<std::size_t>(Game::rounds_a_match * table.seats));
        // Entries add up over the matches of one arena: after the third seed each client must
        // stand at 3. A higher number means that one fetched the state again, which could hide a
        // difference.
        for (const auto& player : arena.players)
            ASSERT_EQ(player.entries(), static_cast<int>(seed - first) + 1) << "entered again";
    }
}

INSTANTIATE_TEST_SUITE_P(Tables, Soak, testing::Values(Table{2, 2, 18}, Table{2, 4, 2}, Table{4, 4, 1}));

struct Trouble {
    const char* name;
    std::function<void(Arena&, Arena::Player&)> strike;
};

// The fault is captured by value because the tables below pass temporaries. It names no player, so
// it meets whoever sends such a request next.
Trouble fault(const char* name, const Fault& fault) {
    return {name, [fault](Arena& arena, Arena::Player&) { arena.server->faults().order(fault); }};
}

/// Draws no frames for so many seconds.
void rest(Arena& arena, Arena::Player& player, double seconds) {
    player.away = true;
    EXPECT_EQ(arena.play(seconds), "");
    player.away = false;
}

/// Draws no frames until the server has said more than the board can take.
void missMessages(Arena& arena, Arena::Player& player) {
    constexpr int tooMany = 8;
    int missed = 0;
    localserver::World& world = arena.server->world();
    // The original callback is kept to pass messages on, and is put back at the end because the
    // replacement refers to local variables.
    const auto send = world.push;
    world.push = [&](std::int64_t uid, Common::Cmd command, const google::protobuf::Message& message) {
        missed += uid == player.uid;
        send(uid, command, message);
    };
    // The match may end, or a check may fail, before eight messages have come; without these
    // conditions the loop would not end then.
    while (missed < tooMany && world.matches->matchOf(player.uid) && !testing::Test::HasFailure())
        rest(arena, player, 1);
    world.push = send;
}

const Trouble troubles[] = {
    {"a dropped connection", [](Arena& arena, Arena::Player& player) { arena.server->dropConnection(player.uid); }},
    fault("a late reply", {.on = "MsBlockMoveReq", .how = Fault::How::late, .amount = 15000}),
    fault("no reply", {.on = "MsBlockMoveReq", .how = Fault::How::never}),
    fault("a refusal", {.on = "MsBlockMoveReq", .how = Fault::How::code, .amount = CommonRsp::CommonErrorWrongAction}),
    {"a full message queue", missMessages},
    {"the background",
     [](Arena& arena, Arena::Player& player) {
         player.ask("pause");
         rest(arena, player, 20);
         player.ask("resume");
     }},
};

/// They strike when somebody uses his prop next, if ever.
const Trouble propTroubles[] = {
    fault("a late reply to a prop", {.on = "MsUsePropsReq", .how = Fault::How::late, .amount = 15000}),
    fault("no reply to a prop", {.on = "MsUsePropsReq", .how = Fault::How::never}),
    fault("a refused prop",
          {.on = "MsUsePropsReq", .how = Fault::How::code, .amount = CommonRsp::CommonErrorWrongAction}),
};

TEST(SoakWithFaults, BoardsAreEqualAgain) {
    const unsigned first = fromEnvironment("SEED", 1);
    Arena arena(2);
    const auto entries = [&] { return arena.players[0].entries() + arena.players[1].entries(); };
    for (unsigned seed = first; seed < first + fromEnvironment("MATCHES", 1); ++seed) {
        for (const Trouble& trouble : troubles) {
            SCOPED_TRACE(std::string(trouble.name) + ", seed " + std::to_string(seed));
            // Odd seeds play a duel, even ones a table of four.
            arena.open(seed, seed % 2 ? 2 : 4);
            ASSERT_EQ(arena.play(10 + static_cast<int>(seed % 30)), "");
            const int before = entries();
            // Halving first keeps the victim independent of the table's size: seeds 1 to 4 strike
            // player 0 in a duel, 1 at four seats, 1 in a duel and 0 at four seats.
            trouble.strike(arena, arena.players[seed / 2 % 2]);
            // Emptied after the strike, so that the last check proves that turns were compared
            // afterwards.
            arena.comparedTurns.clear();
            ASSERT_EQ(arena.play(), "");
            ASSERT_GT(entries(), before);
            ASSERT_FALSE(arena.comparedTurns.empty());
        }
    }
}

TEST(SoakWithFaults, OneAfterTheOther) {
    const unsigned first = fromEnvironment("SEED", 1);
    Arena arena(2);
    for (unsigned seed = first; seed < first + fromEnvironment("MATCHES", 1); ++seed) {
        std::mt19937 chance(seed);
        std::string struck = "seed " + std::to_string(seed);
        arena.open(seed, seed % 2 ? 2 : 4);
        propTroubles[seed % std::size(propTroubles)].strike(arena, arena.players[0]);
        while (!arena.over()) {
            ASSERT_EQ(arena.play(std::uniform_int_distribution(1, 40)(chance)), "") << struck;
            const Trouble& trouble = troubles[chance() % std::size(troubles)];
            struck += std::string(", ") + trouble.name;
            trouble.strike(arena, arena.players[chance() % 2]);
            // A strike may itself play on and record a failure without leaving this test, so it is
            // looked for here.
            ASSERT_FALSE(HasFailure()) << struck;
        }
        // A fault that met no request would otherwise strike in the next match.
        arena.server->faults().clear();
    }
}

}  // namespace
