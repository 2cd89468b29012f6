/*
 * Plays whole matches on a local server with several client processes and looks for differences
 * between their boards. The constructor signs the clients in, open starts a match from a seed, and
 * play runs frames until it is over. frame moves the one clock, now_, for the server and then the
 * clients, and keeps each client's answer as his state. From those states compare decides when to
 * look, and difference puts the questions. An empty text means that nothing was found, all the way
 * up to play's caller.
 */
#include "tests/soak/arena.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <nlohmann/json.hpp>

#include "app/test_commands.h"
#include "board/records/block_info.h"
#include "board/rules/props/prop_play.h"
#include "localserver/game/matches.h"
#include "localserver/players/accounts.h"
#include "localserver/players/robots.h"

namespace {

/// Milliseconds that a frame takes.
constexpr int shortestFrame = 20, longestFrame = 100;
/// Milliseconds after which the last prop energy has arrived on the players' panels.
constexpr int settled = 1500;
/// Milliseconds between two matches.
constexpr int betweenMatches = 3000;

}  // namespace

Arena::Arena(int clients) : server(0), players(static_cast<std::size_t>(clients)) {
    // The 0 keeps a value that is already set from outside.
    setenv("UBSAN_OPTIONS", "halt_on_error=1", 0);  // what is wrong in a client must not pass for a warning
    for (Player& player : players) signIn(player);
}

Arena::~Arena() {
    for (const Player& player : players) EXPECT_EQ(player.client->end(), 0) << "a client ended badly";
}

void Arena::signIn(Player& player) {
    // Counts from 1 by the place in players, so the argument must be an element of that vector,
    // not a copy.
    const std::string number = std::to_string(&player - players.data() + 1);
    const char* logs = std::getenv("LOGS");
    const std::string log = logs ? std::string(logs) + "/player-" + number + ".log" : "";
    player.client = std::make_unique<SteppedClient>("/proc/self/exe", std::vector<std::string>(), log);
    if (logs) player.ask("log on");

    localserver::World& world = server->world();
    const std::lock_guard lock(world.mutex);
    player.uid = localserver::accountOf(world, "device-" + number, "de");
    // In the last league robots do all that they can.
    world.database.run("UPDATE accounts SET exp = ? WHERE uid = ?",
                       world.tables.rows("02_Segment").back().at("Exp").get<int>(), player.uid);
    const std::string token = localserver::makeSessionToken(world, player.uid);
    player.ask("sign-in " + std::to_string(player.uid) + " " + token + " " +
               std::to_string(server->settings().gameServerPort));
}

void Arena::open(unsigned seed, int seats) {
    // Everybody hears the end of what was before.
    for (const std::int64_t rested = now_ + betweenMatches; now_ < rested;) frame();
    while (!std::ranges::all_of(players, [&](const Player& player) { return connected(player); })) frame();
    comparedTurns.clear();
    // Seeded only after the waiting: those frames draw from chance_ too, and how many there are
    // depends on how fast the clients connect.
    chance_.seed(seed);
    std::vector<std::int64_t> uids;
    for (const Player& player : players) {
        player.ask("seed " + std::to_string(chance_()));
        uids.push_back(player.uid);
    }
    localserver::World& world = server->world();
    {
        const std::lock_guard lock(world.mutex);
        world.random.seed(seed);
        // All props come up, and each of them against others.
        world.matches->chargedProp = [seed, props = Game::all_props()](std::int64_t uid) {
            // The next seed moves each player on by one prop, so as many seeds in a row as there
            // are props give him every one.
            return props[(seed + static_cast<std::size_t>(uid) * 5) % props.size()].kind;
        };
        world.matches->testers = true;
        // Robots fill up to seats, which must be no less than the number of players, as the
        // subtraction is unsigned.
        std::ranges::copy(localserver::drawRobots(world, static_cast<std::size_t>(seats) - uids.size(), uids),
                          std::back_inserter(uids));
        std::ranges::shuffle(uids, chance_);
        world.matches->start(uids, {.mode = seats == 2 ? Common::GrmTwoPlayers : Common::GrmFourPlayers});
        // The match exists only after start, and the shuffle may have put a robot first.
        dealSpecials(*world.matches->matchOf(uids.front()), uids.front());
    }
    while (std::ranges::any_of(players, &Player::out)) frame();
}

/// As many as a long match brings together, and more.
void Arena::dealSpecials(localserver::Match& match, std::int64_t uid) {
    constexpr unsigned most = 12;
    // The remainder of 13 gives 0 to 12 wishes.
    for (auto left = chance_() % (most + 1); left > 0; --left) {
        const Game::cell at = Game::cell::at(static_cast<int>(chance_() % Game::cell_count));
        VexMatch3::TestSoecialReq wish;
        *wish.mutable_block() = Game::block_of(at, match.board().GetStar(at)->face());
        // Adds 0 to 3, so four kinds must follow one another in the enum, beginning with
        // BfHorizontal.
        wish.set_funct(static_cast<GameCommon::BlockFunct>(GameCommon::BfHorizontal + chance_() % 4));
        GameCommon::GameSrvMessage request;
        request.set_cmd(GameCommon::MsTestSpecialReq);
        request.set_data(wish.SerializeAsString());
        match.handle(uid, request);
    }
}

std::string Arena::play(double seconds) {
    const std::int64_t end = now_ + std::llround(seconds * 1000);
    while (!over()) {
        // A shorter time may run out in the middle of a match; with the full 1500 seconds that is
        // an error.
        if (now_ >= end) return seconds < longest ? "" : "the match does not end";
        frame();
        if (const std::string difference = compare(); !difference.empty()) return difference;
    }
    return "";
}

bool Arena::over() const {
    return std::ranges::all_of(players, &Player::out);
}

bool Arena::connected(const Player& player) {
    return server->world().connected(player.uid);
}

void Arena::frame() {
    const int length = std::uniform_int_distribution(shortestFrame, longestFrame)(chance_);
    now_ += length;
    server.wind(length);
    server->step();
    const std::string order = "play " + std::to_string(length / 1000.);
    // All are told before any is heard, so the clients work side by side and the frame lasts as
    // long as the slowest.
    for (const Player& player : players) {
        if (player.away) continue;
        if (!connected(player)) usleep(1000);  // connecting takes the machine's time
        player.client->tell(order);
    }
    // A player who is away was told nothing, so there is no answer to wait for; he keeps his last
    // state.
    for (Player& player : players)
        if (!player.away) player.state = player.client->hear();
}

/// When the tiles have come to rest, and then again and again together with what stands on the players' panels.
std::string Arena::compare() {
    const auto still = [&](const Player& player) {
        return player.state == "still" && !player.away && connected(player);
    };
    if (!std::ranges::all_of(players, still)) {
        restless_ = now_;
        looks_ = 0;
        doubted_ = false;
        return "";
    }
    const localserver::Match* match = server->world().matches->matchOf(players.front().uid);
    // The first look comes at once, as 0 is not below 0; the second needs 1500 ms of rest, the
    // third 3000. Without a match there is nothing to compare with.
    if ((now_ - restless_) / settled < looks_ || !match) return "";
    const std::string seen = difference(*match, looks_ > 0);
    // The first find only sets doubted_. looks_ stays as it is, so the next still frame looks
    // again, and what is found then is reported.
    if (!seen.empty() && !std::exchange(doubted_, true)) {
        usleep(50'000);  // on a busy machine the last message may still be on its way
        return "";
    }
    ++looks_;
    doubted_ = false;
    return seen;
}

std::string Arena::difference(const localserver::Match& match, bool records) {
    // A copy, so clearing the list below leaves the server's match alone.
    VexMatch3::Match3Context context = match.context();
    comparedTurns.emplace(context.rounds(), context.current_uid());
    // Prop energy may still be on its way at the first look, so the records are left out, as they
    // are in the clients' answer to board.
    if (!records) context.clear_player_info_list();
    const std::string servers = describeMatch(match.board(), context.player_info_list());
    const std::string turn = std::to_string(context.rounds()) + " " + std::to_string(context.current_uid());
    std::string result;
    const auto check = [&](const Player& player, const char* question, const std::string& right) {
        const std::string own = player.ask(question);
        if (own == right) return;
        result += std::to_string(player.uid) + " has " + own + "\nthe server has " + right + "\n";
    };
    for (const Player& player : players) {
        check(player, records ? "match" : "board", servers);
        check(player, "round", turn);
    }
    return result;
}
