#include "tests/soak/arena.h"

#include <algorithm>

#include "app/test_commands.h"
#include "localserver/accounts.h"
#include "localserver/game/matches.h"
#include "localserver/robots.h"

namespace {

/// Milliseconds that a frame takes.
constexpr int shortestFrame = 20, longestFrame = 100;
/// Milliseconds after which the last prop energy has arrived on the players' panels.
constexpr int settled = 1500;

}  // namespace

Arena::Arena(int clients) : server(0), players(clients) {
    for (Player& player : players) signIn(player);
    const auto connected = [&](const Player& player) { return server->world().connected(player.uid); };
    while (!std::ranges::all_of(players, connected)) frame();
}

void Arena::signIn(Player& player) {
    player.client = std::make_unique<SteppedClient>("/proc/self/exe");
    localserver::World& world = server->world();
    const std::lock_guard lock(world.mutex);
    player.uid = localserver::accountOf(world, "device-" + std::to_string(&player - players.data()), "de");
    const std::string token = world.tokens.make(localserver::TokenKind::socket, player.uid, world.seconds());
    player.ask("sign-in " + std::to_string(player.uid) + " " + token + " " +
               std::to_string(server->settings().gameServerPort));
}

void Arena::open(unsigned seed, int seats) {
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
        std::ranges::copy(localserver::drawRobots(world, seats - uids.size(), uids), std::back_inserter(uids));
        std::ranges::shuffle(uids, chance_);
        world.matches->start(uids, {.mode = seats == 2 ? Common::GrmTwoPlayers : Common::GrmFourPlayers});
    }
    while (std::ranges::any_of(players, &Player::out)) frame();
}

bool Arena::over() const {
    return std::ranges::all_of(players, &Player::out);
}

std::string Arena::play(double seconds) {
    const std::int64_t end = now_ + std::llround(seconds * 1000);
    while (!over()) {
        if (now_ >= end) return seconds < longest ? "" : "the match does not end";
        frame();
        if (const std::string difference = compare(); !difference.empty()) return difference;
    }
    return "";
}

void Arena::frame() {
    const int length = std::uniform_int_distribution(shortestFrame, longestFrame)(chance_);
    now_ += length;
    server.wind(length);
    server->step();
    const std::string order = "play " + std::to_string(length / 1000.);
    for (const Player& player : players) {
        // Connecting takes the machine's time.
        if (!player.away && !server->world().connected(player.uid)) usleep(1000);
        if (!player.away) player.client->tell(order);
    }
    for (Player& player : players)
        if (!player.away) player.state = player.client->hear();
}

std::string Arena::compare() {
    const auto still = [](const Player& player) { return player.state == "still" && !player.away; };
    if (!std::ranges::all_of(players, still)) {
        restless_ = now_;
        seen_ = Seen::nothing;
        return "";
    }
    const bool records = now_ - restless_ > settled;
    const Seen look = records ? Seen::records : Seen::boards;
    if (seen_ == look) return "";
    seen_ = look;
    const localserver::Match* running = match();
    if (!running) return "";
    ++comparisons;
    const std::string question = records ? "match" : "board";
    VexMatch3::Match3Context told;
    if (records) told = running->context();
    const std::string servers = describeMatch(running->board(), told.player_info_list());
    std::string difference;
    for (const Player& player : players)
        if (const std::string own = player.ask(question); own != servers)
            difference += std::to_string(player.uid) + " has " + own + "\nthe server has " + servers + "\n";
    return difference;
}

localserver::Match* Arena::match() {
    return server->world().matches->matchOf(players.front().uid);
}
