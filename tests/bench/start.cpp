// From the start of the client's process until the home screen stands; beside it, as many calls to the server as that
// takes, one after the other with nothing around. What the start takes longer, the player waits for the client.
#include <benchmark/benchmark.h>

#include "core/hub/frame_hub.h"
#include "engine/base/clock.h"
#include "net/clients/game_season.h"
#include "net/rpc/grpc_client.h"
#include "net/rpc/grpc_client_thread.h"
#include "tests/support/client.h"
#include "tests/support/players.h"

namespace {

constexpr double frame = 1 / 60.;

int countOf(const std::string& file, const std::string& word) {
    std::ifstream log(file);
    int found = 0;
    for (std::string line; std::getline(log, line);) found += line.find(word) != line.npos;
    return found;
}

/// Seconds that so many calls take.
double callsAlone(const Settings& settings, int count) {
    const int rest = GrpcClientThread::rest;
    const Client client;
    GrpcClientThread::rest = rest;
    askServer(settings.startGatewayPort);
    const double begun = engine::monotonicSeconds();
    int answered = 0;
    for (int i = 0; i < count; ++i) GClientGameSeason::GetSeverTime({}, [&](const auto&) { ++answered; });
    Client::until([&] { return answered == count; }, 60'000);
    return engine::monotonicSeconds() - begun;
}

void startToTheLobby(benchmark::State& state) {
    TestServer server;
    const TempFolder folder("start");
    setenv("XDG_DATA_HOME", folder.path.c_str(), 1);
    // With a graphics driver, as players have one, if only one that computes.
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    const std::string settings = folder.path / "settings.json", log = folder.path / "log";
    writeSettings(server->settings(), settings);
    for (auto run : state) {
        std::filesystem::remove(log);
        SteppedClient client(std::filesystem::absolute(PROGRAMS "/wool_duel"), {"--settings", settings}, log,
                             BUNDLES "/../..");
        double last = engine::monotonicSeconds();
        while (client.ask("home") != "yes") {
            client.ask("draw");
            const double now = engine::monotonicSeconds();
            if (now - last < frame) usleep(static_cast<useconds_t>((frame - (now - last)) * 1e6));
            client.step(static_cast<float>(engine::monotonicSeconds() - last));
            last = engine::monotonicSeconds();
        }
        state.PauseTiming();
        client.end();
        state.ResumeTiming();
    }
    const int calls = countOf(log, "[GRPC] <<<<<<");
    state.counters["calls"] = calls;
    state.counters["calls_alone_ms"] = callsAlone(server->settings(), calls) * 1000;
}
BENCHMARK(startToTheLobby)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(1)->Repetitions(5);

}  // namespace

BENCHMARK_MAIN();
