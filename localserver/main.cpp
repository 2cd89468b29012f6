#include <csignal>
#include <cstring>
#include <iostream>

#include "localserver/server.h"

namespace {

constexpr const char* usage = R"(localserver_program [OPTION]...
Plays all servers of the game on this machine, on the ports of settings.json.
  --data DIR   keep accounts and the certificate here (build/server)
  --host DIR   hand out the files of this folder (build/bundles/host)
  --check      only tell by the exit code whether a server runs
)";

}  // namespace

int main(int count, char** arguments) try {
    localserver::ServerOptions options{
        .data = "build/server", .host = "build/bundles/host", .settings = Settings::read("settings.json")};
    for (int i = 1; i < count; ++i) {
        const std::string argument = arguments[i];
        if (argument == "--check") return localserver::answers(options.settings) ? 0 : 1;
        if (argument == "--data" && i + 1 < count) {
            options.data = arguments[++i];
        } else if (argument == "--host" && i + 1 < count) {
            options.host = arguments[++i];
        } else {
            std::cerr << usage;
            return argument == "--help" ? 0 : 2;
        }
    }

    // Before any thread starts, so that all of them leave the signals to this one.
    sigset_t signals;
    sigemptyset(&signals);
    sigaddset(&signals, SIGINT);
    sigaddset(&signals, SIGTERM);
    pthread_sigmask(SIG_BLOCK, &signals, nullptr);

    const localserver::LocalServer server(options);
    localserver::log("ready");
    int signal = 0;
    sigwait(&signals, &signal);
    return 0;
} catch (const std::exception& error) {
    std::cerr << error.what() << '\n';
    return 1;
}
