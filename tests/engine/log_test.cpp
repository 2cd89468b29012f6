/*
 * Checks what the log writes to its file when several threads use it at once, and how it treats a
 * listener that changes the list of listeners while it is being called.
 */
#include "engine/base/log.h"

#include <gtest/gtest.h>

#include <fstream>
#include <thread>
#include <vector>

#include "tests/support/temp_folder.h"

namespace engine {
namespace {

TEST(Log, WritesOneLineForEachEntryOfEveryThreadInOrder) {
    const TempFolder folder("log");
    const std::string path = folder.path / "client.log";
    setLogFile(path);
    std::vector<std::thread> threads;
    for (int thread = 0; thread < 4; ++thread)
        threads.emplace_back([thread] {
            for (int i = 0; i < 50; ++i) log(LogLevel::Debug, std::to_string(thread) + " " + std::to_string(i));
        });
    for (std::thread& thread : threads) thread.join();
    // Colour sequences and the lone escape at the end must vanish, and each run of line breaks and
    // tabs must shrink to one space, so that the entry stays on one line.
    log(LogLevel::Error, "\x1b[1;31m\x1b[4m{\n\t\tcode=0\n}\x1b[0m\x1b");
    setLogFile("");

    std::ifstream file(path);
    std::string line;
    std::vector<int> next(4);
    for (int i = 0; i < 200; ++i) {
        ASSERT_TRUE(std::getline(file, line));
        int thread = -1, number = -1;
        // Fields with a star are matched but not counted, so 2 means that both numbers were found
        // behind the date, the time and the level.
        ASSERT_EQ(std::sscanf(line.c_str(), "%*4d-%*2d-%*2d %*2d:%*2d:%*2d.%*3d debug %d %d", &thread, &number), 2)
            << line;
        // Threads may mix in the file, but the numbers of each one have to rise without gaps.
        EXPECT_EQ(number, next.at(static_cast<std::size_t>(thread))++);
    }
    ASSERT_TRUE(std::getline(file, line));
    EXPECT_TRUE(line.ends_with(" error   { code=0 }")) << line;
    EXPECT_FALSE(std::getline(file, line));
}

TEST(Log, ListenersMayLogAndLeaveMeanwhile) {
    std::vector<std::string> heard;
    std::uint64_t id = 0;
    id = addLogListener([&](LogLevel, const std::string& text) {
        heard.push_back(text);
        // Removed before it logs, the listener hears neither its own entry nor the second warning.
        removeLogListener(id);
        log(LogLevel::Debug, "from the listener");
    });
    log(LogLevel::Warning, "first\nof two lines");
    log(LogLevel::Warning, "second");
    EXPECT_EQ(heard, std::vector<std::string>{"first\nof two lines"});
}

}  // namespace
}  // namespace engine
