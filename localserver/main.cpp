/*
 * Reads the options, then either tells whether a server answers or runs one until SIGINT or
 * SIGTERM arrives. Both signals are blocked before the server starts, and the main thread waits
 * for them with sigwait, so stopping is an ordinary return that runs the server's destructor.
 * Whatever is thrown on the way is printed and ends with exit code 2.
 */
#include <sys/resource.h>

#include <algorithm>
#include <csignal>
#include <iostream>
#include <map>

#include "board/rules/props/prop_play.h"
#include "localserver/server.h"

namespace {

constexpr const char* usage = R"(localserver_program [OPTION]...
Plays all servers of the game on this machine.
  --data DIR       keep accounts and the certificate here (build/server)
  --host DIR       hand out the files of this folder (build/bundles/host)
  --settings FILE  take the ports from here (settings.json)
  --clock "2026-01-31 23:50:00"
                   begin at this time (UTC) and go on from there
  --prop KIND      everybody has this board prop in his matches, charged
  --check          only tell by the exit code whether a server runs (0), none does (1), or an option is wrong (2)
)";

/// Each connection is an open file, and some systems allow few.
void allowConnections() {
    constexpr rlim_t enough = 4096;
    rlimit files{};
    getrlimit(RLIMIT_NOFILE, &files);
    // A process may raise its soft limit only up to the hard one: with a hard limit of 1024 it
    // becomes 1024, with none it becomes 4096.
    files.rlim_cur = std::min(enough, files.rlim_max);
    setrlimit(RLIMIT_NOFILE, &files);
}

}  // namespace

int main(int count, char** arguments) try {
    localserver::ServerOptions options{.data = "build/server", .host = "build/bundles/host", .settings = {}};
    std::string settings = "settings.json", clock, prop;
    // Maps each option that takes a value to the string it fills. Those that need more than text
    // are converted after the loop.
    const std::map<std::string, std::string*> known{{"--data", &options.data},
                                                    {"--host", &options.host},
                                                    {"--settings", &settings},
                                                    {"--clock", &clock},
                                                    {"--prop", &prop}};
    bool check = false;
    for (int i = 1; i < count; ++i) {
        const std::string argument = arguments[i];
        const auto option = known.find(argument);
        if (argument == "--check") {
            // An option at the very end without its value is not accepted here and leads to the
            // usage text.
            check = true;
        } else if (option != known.end() && i + 1 < count) {
            *option->second = arguments[++i];
        } else {
            std::cerr << usage;
            return argument == "--help" ? 0 : 2;
        }
    }
    // Read after the loop, so the place of --settings among the options does not matter, and
    // before the check, which needs the ports.
    options.settings = Settings::read(settings);
    if (!clock.empty()) options.clock = localserver::clockFrom(clock);
    // Text that is no number becomes 0, and the next line decides whether a prop has that kind.
    if (!prop.empty()) options.prop = std::atoi(prop.c_str());
    if (!prop.empty() && !Game::find_prop(options.prop)) throw std::invalid_argument("no board prop is called " + prop);
    if (check) return localserver::answers(options.settings) ? 0 : 1;

    allowConnections();
    // Before any thread starts, so that all of them leave the signals to this one.
    sigset_t signals;
    sigemptyset(&signals);
    sigaddset(&signals, SIGINT);
    sigaddset(&signals, SIGTERM);
    pthread_sigmask(SIG_BLOCK, &signals, nullptr);

    const localserver::LocalServer server(options);
    localserver::log("ready");
    int signal = 0;
    // Sleeps here while the server's own threads work. A signal that came during the start is
    // still pending and ends the wait at once.
    sigwait(&signals, &signal);
    return 0;
} catch (const std::exception& error) {
    std::cerr << error.what() << '\n';
    return 2;
}
