// What the client's process occupies while it draws: in the lobby, after one match and after ten.
#include <benchmark/benchmark.h>

#include <algorithm>
#include <array>
#include <fstream>

#include "tests/support/players.h"

namespace {

double megabytes(pid_t process) {
    std::ifstream status("/proc/" + std::to_string(process) + "/status");
    for (std::string word; status >> word;)
        if (word == "VmRSS:") {
            double kilobytes = 0;
            status >> kilobytes;
            return kilobytes / 1024;
        }
    return 0;
}

/// Draws and plays until the client says yes.
void play(Players& players, const std::string& question) {
    constexpr int longest = static_cast<int>(1200 / Players::frame);
    const Players::Player& player = players.all.front();
    for (int i = 0; i < longest; ++i) {
        if (player.ask(question) == "yes") return;
        player.ask("draw");
        // What comes from threads and calls takes the machine's time.
        if (player.ask("match").empty()) usleep(10'000);
        players.move();
        players.step();
    }
    throw std::runtime_error("the client does not get to its " + question);
}

void draw(Players& players, float seconds) {
    for (int i = 0; i < static_cast<int>(seconds / Players::frame); ++i) {
        players.all.front().ask("draw");
        players.step();
    }
}

/// The lobby opens notices by itself, one after the other, and their pictures are large. That of a new tier leads to
/// the league.
void closeNotices(Players& players) {
    constexpr std::array notices{"EvaluatePanel/bg/later", "SegmentUpPanel/panel/close", "FirstPayPanel/btn_Close",
                                 "GoodsPanel/panel/Button"};
    const Players::Player& player = players.all.front();
    const auto click = [&](const std::string& button) { return player.ask("click " + button) == "ok"; };
    bool quiet = false;
    while (!quiet) {
        draw(players, 3);
        quiet = std::ranges::none_of(notices, click) && player.ask("home") == "yes";
        if (!quiet) click("MainPanel/DownMenu/Content/tg_home");
    }
}

void memoryOfTheClient(benchmark::State& state) {
    // With a graphics driver, as players have one, if only one that computes.
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    for (auto run : state) {
        Players players;
        const Players::Player& player = players.add("ann");
        const auto note = [&](const char* when) {
            closeNotices(players);
            // Pictures of a scene that was left stay for some seconds.
            draw(players, 20);
            state.counters[when] = megabytes(player.client->process());
        };
        play(players, "home");
        note("lobby_MB");
        for (int match = 1; match <= 10; ++match) {
            player.ask("find-match 2");
            play(players, "result");
            player.ask("click game_end/btn_ok");
            play(players, "home");
            if (match == 1) note("after_one_match_MB");
        }
        note("after_ten_MB");
    }
}
BENCHMARK(memoryOfTheClient)->Unit(benchmark::kSecond)->UseRealTime()->Iterations(1);

}  // namespace

BENCHMARK_MAIN();
