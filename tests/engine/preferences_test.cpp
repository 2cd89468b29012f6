/*
 * Writes preferences into temporary folders, ends or damages the store in various ways, opens it
 * again and checks what is left. Preferences is one store for the whole process: open names its
 * folder, set and remove write to it, and close lets go of it, so each test opens and closes
 * around its own TempFolder.
 */
#include "engine/files/preferences.h"

#include <gtest/gtest.h>
#include <signal.h>

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <thread>

#include "tests/support/temp_folder.h"

namespace engine {
namespace {

TEST(PreferencesDeathTest, KeepsEveryWriteOfAProcessThatIsKilled) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const TempFolder folder("preferences-killed");
    // The process that is killed begins this test anew, with a folder of its own; it keeps the first one's word.
    setenv("KILLED_FOLDER", folder.path.c_str(), 0);
    const std::string longText(200'000, 'x');
    // Everything in the block runs in the child process. It removes its own folder first, because
    // a killed process runs no destructors, and then writes into the parent's, where the checks
    // below look. SIGKILL cannot be caught, so what is found there had left the process with each
    // call, without a close.
    EXPECT_EXIT(
        {
            std::filesystem::remove_all(folder.path);
            Preferences::open(std::getenv("KILLED_FOLDER"));
            Preferences::set("gone", 1);
            Preferences::removeAll();
            for (int i = 0; i < 500; ++i) Preferences::set("count", i);
            Preferences::set("zero", 0);
            Preferences::set("long", longText);
            Preferences::set("../key; DROP TABLE preferences", "'\"\n");
            Preferences::set("removed", 1);
            Preferences::remove("removed");
            Preferences::set("last", "written");
            raise(SIGKILL);
        },
        testing::KilledBySignal(SIGKILL), "");

    // Otherwise the next run in this process would keep the old folder, since setenv above does
    // not overwrite.
    unsetenv("KILLED_FOLDER");
    Preferences::open(folder.path);
    EXPECT_EQ(Preferences::integer("count"), 499);
    EXPECT_TRUE(Preferences::has("zero"));
    // A stored 0 is a value, so the default of 7 must not take its place.
    EXPECT_EQ(Preferences::integer("zero", 7), 0);
    EXPECT_EQ(Preferences::text("long"), longText);
    // Quotes and SQL in a key or a value are plain data and come back unchanged.
    EXPECT_EQ(Preferences::text("../key; DROP TABLE preferences"), "'\"\n");
    EXPECT_EQ(Preferences::text("last"), "written");
    EXPECT_FALSE(Preferences::has("removed") || Preferences::has("gone"));
    Preferences::close();
}

TEST(Preferences, KeepTheirTypesAcrossRestarts) {
    const TempFolder folder("preferences-types");
    Preferences::open(folder.path);
    // Close to the largest signed 64-bit number, about 9.22e18, so a narrower type on the way
    // would show.
    Preferences::set("number", 9'000'000'000'000'000'000);
    Preferences::set("text", "12");
    Preferences::set("was text", "12");
    // A new value brings its own type along and replaces the text.
    Preferences::set("was text", 12);
    Preferences::close();
    // After close nothing is answered from memory, so the values below come from the file.
    EXPECT_FALSE(Preferences::has("number"));

    Preferences::open(folder.path);
    EXPECT_EQ(Preferences::integer("number"), 9'000'000'000'000'000'000);
    EXPECT_EQ(Preferences::text("text"), "12");
    // Text that looks like a number is not converted; asking for the wrong type gives the default.
    EXPECT_EQ(Preferences::integer("text", -1), -1);
    EXPECT_EQ(Preferences::integer("was text"), 12);
    EXPECT_EQ(Preferences::text("missing", "default"), "default");
    Preferences::close();
}

TEST(Preferences, ADamagedFileIsPutAsideAndTheClientGoesOn) {
    const TempFolder folder("preferences-damaged");
    Preferences::open(folder.path);
    Preferences::set("long", std::string(200'000, 'x'));
    Preferences::close();
    Preferences::open(folder.path);
    Preferences::set("old", 1);
    // SQLite folds its log into the main file and removes it when the last connection closes, so
    // the log has to be copied while the store is open and is put back afterwards.
    std::filesystem::copy(folder.path / "preferences.db-wal", folder.path / "log");
    Preferences::close();
    std::filesystem::rename(folder.path / "log", folder.path / "preferences.db-wal");
    folder.write("preferences.db", std::string(5000, '?'));

    Preferences::open(folder.path);
    EXPECT_FALSE(Preferences::has("old")) << "the damaged file's log does not reach the fresh one";
    Preferences::set("key", 3);
    Preferences::close();
    Preferences::open(folder.path);
    EXPECT_EQ(Preferences::integer("key"), 3);
    EXPECT_TRUE(std::filesystem::exists(folder.path / "preferences.db.damaged"));
    Preferences::close();
}

TEST(Preferences, ALongLogIsFoldedInWhileTheClientRuns) {
    const TempFolder folder("preferences-long");
    Preferences::open(folder.path);
    constexpr std::uintmax_t large = 1'000'000;
    // New writes go to the log first, so the main file passes a million bytes only once the log
    // has been folded into it.
    const auto folded = [&] { return std::filesystem::file_size(folder.path / "preferences.db") > large; };
    // The bound ends the test if that never happens: about 900 rounds of 50 ms, some 45 seconds.
    // The changing letter tells the last value from the one before it.
    for (int i = 0; i < 1000 && !folded(); ++i) {
        Preferences::set("chat", std::string(large, static_cast<char>('a' + i % 26)));
        std::this_thread::sleep_for(std::chrono::milliseconds(i > 100 ? 50 : 0));
    }
    EXPECT_TRUE(folded());
    const std::string last = Preferences::text("chat");
    // Opens without a close before it, so the value has to survive that too.
    Preferences::open(folder.path);
    // Compared with == so that a failure does not print a million characters twice.
    EXPECT_TRUE(Preferences::text("chat") == last);
    Preferences::close();
}

TEST(Preferences, AWriteTakesASmallPartOfAFrame) {
    const TempFolder folder("preferences-fast");
    Preferences::open(folder.path);
    // The fastest: a busy machine makes some of them wait.
    std::chrono::duration<double> taken = std::chrono::seconds(1);
    for (int i = 0; i < 200; ++i) {
        const auto start = std::chrono::steady_clock::now();
        Preferences::set("key", i);
        taken = std::min<std::chrono::duration<double>>(taken, std::chrono::steady_clock::now() - start);
    }
    // Two milliseconds are about an eighth of a frame at 60 frames per second.
    EXPECT_LT(taken.count(), .002);
    Preferences::close();
}

}  // namespace
}  // namespace engine
