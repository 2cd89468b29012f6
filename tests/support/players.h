#pragma once

#include <functional>
#include <list>
#include <memory>
#include <random>
#include <string>

#include "localserver/match/match.h"
#include "tests/support/local_server.h"
#include "tests/support/stepped_client.h"

/// Writes down where that server is, for a client in a process of its own.
void writeSettings(const Settings& settings, const std::string& file);

/// Clients in their own processes and the local server, all in one stepped time: a frame of the server, then one of
/// each client. What one of them has sent is there when the next one reads, however busy the machine is.
class Players {
  public:
    static constexpr float frame = .05f;

    struct Player {
        std::string name, log;
        std::int64_t uid = 0;
        bool away = false;  // draws no frames
        std::vector<std::string> options;
        std::unique_ptr<SteppedClient> client;
        std::string ask(const std::string& line) const { return client->ask(line); }
    };

    explicit Players(std::string host = BUNDLES "/host");

    /// Starts his client; a second time with the data that the first one left.
    void start(Player& player);
    Player& add(const std::string& name, std::vector<std::string> options = {});
    /// As the system ends an application: without a word to it.
    static void kill(Player& player);

    void step(float seconds = frame);
    /// What comes from threads and calls takes the machine's time, so that the frames come no faster than people's.
    /// False when it does not happen within so many seconds.
    bool await(const std::function<bool()>& done, double seconds = 60);
    bool awaitAnswer(const Player& player, const std::string& question, const std::string& answer);

    /// Lets everything play out on all boards and compares them with the server's. What is wrong, or "".
    std::string compare();
    /// The player on turn makes a move, if he is one of ours.
    bool move();
    /// The clients play until the result is shown, on equal boards all the time.
    void playToTheEnd();

    std::string readLog(const Player& player) const;

    TestServer server;
    std::list<Player> all;

  private:
    std::string settle();
    localserver::Match* match();

    TempFolder folder_;
    std::mt19937 chance_{7};
};
