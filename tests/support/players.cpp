/*
 * Drives client processes and a local server in lockstep, and talks to the clients in lines of
 * text such as "uid", "match" and "turn". The server's clock stands still between steps, so
 * whatever waits for something has to keep calling step(). A played match alternates between
 * compare(), which lets the boards come to rest and holds each client's account against the
 * server's, and move(), until the server knows of no match any more.
 */
#include "tests/support/players.h"

#include <gtest/gtest.h>

#include <fstream>
#include <nlohmann/json.hpp>
#include <sstream>

#include "app/test_commands.h"
#include "board/rules/moves.h"
#include "engine/base/clock.h"
#include "localserver/game/matches.h"

void writeSettings(const Settings& settings, const std::string& file) {
    std::ofstream(file) << nlohmann::json{{"startGateway", "127.0.0.1"},
                                          {"testGateway", "127.0.0.1"},
                                          {"startGatewayPort", settings.startGatewayPort},
                                          {"tlsGatewayPort", settings.tlsGatewayPort},
                                          {"gameServerPort", settings.gameServerPort},
                                          {"httpPort", settings.httpPort},
                                          {"voicePort", settings.voicePort},
                                          {"packageId", "com.woolduel.test"},
                                          {"storePage", ""},
                                          {"paymentAppId", settings.paymentAppId},
                                          {"buildTagDigits", "KXQ7ZRM3WTD9VHN4PJC6"}};
}

// Speed 0 makes the server's clock go on by wind() only. The environment is set before the first
// client starts, because a process inherits it at its start.
Players::Players(std::string host) : server(0, std::move(host)), folder_("players-" + std::to_string(getpid())) {
    setenv("XDG_DATA_HOME", folder_.path.c_str(), 1);
    writeSettings(server->settings(), folder_.path / "settings.json");
}

Players::Player& Players::add(const std::string& name, std::vector<std::string> options) {
    // `all` is a list, so this reference stays good when more players are added.
    Player& player = all.emplace_back();
    player.name = name;
    player.options = std::move(options);
    player.log = folder_.path / (name + ".log");
    start(player);
    return player;
}

void Players::start(Player& player) {
    std::vector<std::string> options{"--as", player.name, "--settings", folder_.path / "settings.json"};
    options.insert(options.end(), player.options.begin(), player.options.end());
    // The client finds its bundles from the project's folder.
    player.client = std::make_unique<SteppedClient>(std::filesystem::absolute(PROGRAMS "/wool_duel"), options,
                                                    player.log, BUNDLES "/../..");
}

void Players::kill(Player& player) {
    ::kill(player.client->process(), SIGKILL);
    // With no client he is passed over by step(), but ask() must not be called until start() has
    // given him a new one.
    player.client.reset();
}

void Players::step(float seconds) {
    // The clock moves first, so that the server's frame already sees the new time; .05 seconds
    // become 50 milliseconds.
    server.wind(std::lround(seconds * 1000));
    server->step();
    for (const Player& player : all)
        if (player.client && !player.away) player.client->step(seconds);
}

// Checks before the first frame, so a condition that already holds costs no time. The limit counts
// real seconds, not game time.
bool Players::await(const std::function<bool()>& done, double seconds) {
    constexpr float shortFrame = .02f;
    const double end = engine::monotonicSeconds() + seconds;
    while (!done()) {
        const double begun = engine::monotonicSeconds();
        if (begun > end) return false;
        step(shortFrame);
        // Sleeps for what is left of the frame: after 5 ms of work, another 15 ms.
        const double left = shortFrame - (engine::monotonicSeconds() - begun);
        if (left > 0) usleep(static_cast<useconds_t>(left * 1e6));
    }
    return true;
}

bool Players::awaitAnswer(const Player& player, const std::string& question, const std::string& answer) {
    return await([&] { return player.ask(question) == answer; });
}

// Gives the match of the first player who has one. Each uid is asked for once and kept, with 0 for
// not yet known; an answer that is no number makes stoll throw. Callers ask again after stepping,
// since the match may have ended.
localserver::Match* Players::match() {
    for (Player& player : all) {
        if (player.uid == 0) player.uid = std::stoll(player.ask("uid"));
        if (localserver::Match* match = server->world().matches->matchOf(player.uid)) return match;
    }
    return nullptr;
}

std::string Players::settle() {
    // Messages wait for their turn, and prop energy is still on its way when the tiles lie.
    constexpr int quietFrames = static_cast<int>(2 / frame), longest = static_cast<int>(60 / frame);
    int quiet = 0;
    for (int i = 0; i < longest && quiet < quietFrames; ++i) {
        step();
        const auto still = [](const Player& player) { return !player.ask("match").empty(); };
        // One client with an empty answer starts the count again from 0.
        quiet = std::ranges::all_of(all, still) ? quiet + 1 : 0;
        // The match may end while the boards settle, which is no trouble; compare() looks for that
        // itself.
        if (!match()) return "";
    }
    return quiet < quietFrames ? "the boards do not come to rest" : "";
}

std::string Players::compare() {
    std::string difference;
    // A robot may move at the very moment of looking; what is truly different stays so.
    for (int look = 0; look < 3; ++look) {
        if (const std::string trouble = settle(); !trouble.empty()) return trouble;
        localserver::Match* running = match();
        if (!running) return "";
        // match() asks the front player before the others, so his uid is known by now.
        const std::string servers = describeMatch(running->board(), running->enter(all.front().uid).player_info_list());
        difference.clear();
        for (const Player& player : all)
            if (const std::string own = player.ask("match"); own != servers)
                difference += player.name + " has " + own + "\nthe server has " + servers + "\n";
        if (difference.empty()) return "";
    }
    return difference;
}

// False when none of ours is on turn, no move is possible or the client does not answer "ok".
// Needs a running match, as the board is read from it unchecked.
bool Players::move() {
    for (const Player& player : all) {
        if (player.ask("turn") != "own") continue;
        const auto moves = Game::possible_moves(match()->board());
        if (moves.empty()) return false;
        // The generator has a fixed seed, so its draws are the same in each run.
        const auto [from, to] = moves[chance_() % moves.size()];
        std::ostringstream line;
        // Sends the start and the offset, not the goal: from 3,4 to 4,4 is "swipe 3 4 1 0".
        line << "swipe " << from.x << ' ' << from.y << ' ' << to.x - from.x << ' ' << to.y - from.y;
        return player.ask(line.str()) == "ok";
    }
    return false;
}

void Players::playToTheEnd() {
    constexpr int mostLooks = 400;
    int moves = 0;
    for (int i = 0; i < mostLooks && match(); ++i) {
        ASSERT_EQ(compare(), "") << "after " << moves << " moves";
        // Asked again because the match may have ended within compare().
        if (match()) moves += move();
    }
    ASSERT_FALSE(match()) << "the match does not end";
    // For two players this asks for at least 16 moves.
    EXPECT_GE(moves, 8 * static_cast<int>(all.size())) << "four rounds of two moves, and the extra ones";
}

std::string Players::readLog(const Player& player) const {
    std::ostringstream text;
    // A missing or empty log gives "".
    text << std::ifstream(player.log).rdbuf();
    return text.str();
}
