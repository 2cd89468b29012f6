#pragma once

#include <random>
#include <set>
#include <string>
#include <vector>

#include "localserver/match/match.h"
#include "tests/support/local_server.h"
#include "tests/support/stepped_client.h"

/// The local server and headless clients in processes of their own, who play one match after the other. All follow one
/// stepped clock: a frame of the server, then one of each client, and the next begins when all of them are through.
class Arena {
  public:
    struct Player {
        std::int64_t uid = 0;
        std::unique_ptr<SteppedClient> client;
        std::string state = "out";  // after his last frame
        bool away = false;          // draws no frames

        bool out() const { return state == "out"; }
        std::string ask(const std::string& line) const { return client->ask(line); }
        /// How often he has asked for a match's whole state so far.
        int entries() const { return std::stoi(ask("entered")); }
    };

    explicit Arena(int clients);
    ~Arena();

    /// Opens a match; robots take the seats that stay empty. The seed decides everything in it.
    void open(unsigned seed, int seats);
    /// Plays on for so many seconds, or until nobody is in the match any more, and compares the clients with the server
    /// whenever all boards are still. Returns what is wrong, or "".
    std::string play(double seconds = longest);
    bool over() const;

    /// More than any match takes.
    static constexpr double longest = 1500;

    TestServer server;
    std::vector<Player> players;
    /// The turns of this match in which the boards were compared: round and player.
    std::set<std::pair<int, std::int64_t>> comparedTurns;

  private:
    void signIn(Player& player);
    bool connected(const Player& player);
    void dealSpecials(localserver::Match& match, std::int64_t uid);
    void frame();
    std::string compare();
    std::string difference(const localserver::Match& match, bool records);

    std::mt19937 chance_;
    std::int64_t now_ = 0;
    std::int64_t restless_ = 0;  // when something moved last
    std::int64_t looks_ = 0;     // since then
    bool doubted_ = false;       // the last look has found something
};
