/*
 * Runs the built program as a child process against ports where no server was started, and judges
 * it by its exit code and by what it printed.
 */
#include <gtest/gtest.h>
#include <sys/wait.h>

#include <cstdio>

#include "tests/support/players.h"

namespace {

struct Ending {
    int exitCode;
    std::string said;
};

/// The program as `./play --shot` runs it, but with a server that nobody started.
Ending shoot(const std::string& options, const std::string& before = "") {
    const TempFolder folder("shot");
    setenv("XDG_DATA_HOME", folder.path.c_str(), 1);
    Settings settings;
    settings.startGatewayPort = settings.tlsGatewayPort = settings.gameServerPort = 1;
    settings.httpPort = settings.voicePort = 1;
    writeSettings(settings, folder.path / "settings.json");
    // After the cd, $OLDPWD still names the folder the test runs in, so a relative PROGRAMS path
    // is found. The text in before wraps the program, as timeout does.
    const std::string command = "cd " BUNDLES "/../.. && " + before +
                                " \"$OLDPWD/" PROGRAMS "/wool_duel\" --settings " +
                                (folder.path / "settings.json").string() + " --log " + (folder.path / "log").string() +
                                " --shot " + (folder.path / "shot.png").string() + " " + options + " 2>&1";
    FILE* output = popen(command.c_str(), "r");
    Ending run{};
    // fgetc() returns an int, so that EOF differs from a byte of 255.
    for (int next = 0; (next = std::fgetc(output)) != EOF;) run.said += static_cast<char>(next);
    run.exitCode = WEXITSTATUS(pclose(output));
    return run;
}

TEST(Shot, SaysWhyThereIsNone) {
    const std::pair<const char*, const char*> cases[] = {
        {"--open NoSuchCtrl", "there is no panel called NoSuchCtrl\n"},
        {"--until scene_main --after 1", "The client did not get to scene_main in time.\n"},
    };
    for (const auto& [options, reason] : cases) {
        const Ending run = shoot(options);
        EXPECT_EQ(run.exitCode, 1) << options;
        EXPECT_NE(run.said.find(reason), std::string::npos) << run.said;
    }
}

TEST(Shot, EndsWithControlC) {
    constexpr int byTheSignal = 124, byForce = 137;  // as `timeout` tells it
    // INT comes after 5 seconds, long before the 600 are over, and KILL 60 seconds later if the
    // program still runs; the code is then 137, which is 128 + 9.
    const Ending run = shoot("--after 600", "timeout -s INT -k 60 5");
    EXPECT_NE(run.exitCode, byForce);
    EXPECT_EQ(run.exitCode, byTheSignal) << run.said;
}

}  // namespace
