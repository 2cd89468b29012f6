/*
 * Checks the id that each client keeps in a file, the name of the system's language and the list
 * of network interfaces. Device::setUp chooses the client and the folder, and uniqueId then reads
 * or makes the id. Limits and environment variables hold for the whole process, so the tests that
 * change them put them back.
 */
#include "engine/host/device.h"

#include <gtest/gtest.h>
#include <sys/resource.h>

#include <csignal>
#include <cstdlib>
#include <filesystem>

#include "tests/support/temp_folder.h"

namespace engine {
namespace {

TEST(Device, EveryClientKeepsAnIdOfItsOwn) {
    const TempFolder folder("device");
    Device::setUp("anna", folder.path, "");
    const std::string anna = Device::uniqueId();
    Device::setUp("ben", folder.path, "");
    EXPECT_NE(Device::uniqueId(), anna);
    EXPECT_GE(anna.size(), 16u);
    // Going back to anna must bring her old id, not a third one.
    Device::setUp("anna", folder.path, "");
    EXPECT_EQ(Device::uniqueId(), anna);
}

TEST(Device, NamesTheFileWhenItCannotKeepItsId) {
    const TempFolder folder("device");
    Device::setUp("", folder.path, "");
    const std::string file = std::string(folder.path) + "/device";
    // A folder in the place of the file makes writing impossible, whatever rights the test runs
    // with.
    std::filesystem::create_directories(file);
    try {
        Device::uniqueId();
        ADD_FAILURE() << "nothing was said of the folder in its place";
    } catch (const std::exception& error) {
        EXPECT_NE(std::string(error.what()).find(file + " cannot be written"), std::string::npos) << error.what();
    }
    std::filesystem::remove(file);
    // With the way clear an id can be made, and the second call has to give the same one.
    EXPECT_EQ(Device::uniqueId(), Device::uniqueId());
}

TEST(Device, KeepsNoIdThatItCannotWrite) {
    const TempFolder folder("device");
    Device::setUp("", folder.path, "");
    // As on a full disk: files can be made, but nothing can be written into them.
    rlimit allowed{};
    getrlimit(RLIMIT_FSIZE, &allowed);
    // Only the soft limit drops to zero. The hard one stays, because an ordinary process could not
    // raise it again.
    const rlimit nothing{0, allowed.rlim_max};
    // Going over the limit raises SIGXFSZ, which would end the process; when it is ignored, the
    // write fails instead.
    const auto before = signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &nothing);
    EXPECT_THROW(Device::uniqueId(), std::runtime_error);
    // Lifted before anything else is checked, since it applies to all files the process writes.
    setrlimit(RLIMIT_FSIZE, &allowed);
    signal(SIGXFSZ, before);
    // Not even an empty file may stay behind, as it could later pass for a kept id.
    EXPECT_TRUE(std::filesystem::is_empty(folder.path));
}

TEST(Device, NamesTheSystemLanguageInEnglish) {
    const char* before = std::getenv("LC_ALL");
    // Copied, because setenv may invalidate the pointer that getenv gave.
    const std::string kept = before ? before : "";
    // Covers locales with and without an encoding, with a modifier and with a code of three
    // letters; C and POSIX name no language and count as English.
    for (const auto& [locale, language] : {std::pair{"th_TH.UTF-8", "Thai"},
                                           {"id_ID", "Indonesian"},
                                           {"ar_EG.UTF-8", "Arabic"},
                                           {"zh_CN.UTF-8", "Chinese"},
                                           {"fr_FR@euro", "French"},
                                           {"fil_PH.UTF-8", "Filipino"},
                                           {"C.UTF-8", "English"},
                                           {"POSIX", "English"}}) {
        setenv("LC_ALL", locale, 1);
        EXPECT_EQ(Device::systemLanguage(), language) << locale;
    }
    // A variable that was not set before is removed, not left empty.
    before ? setenv("LC_ALL", kept.c_str(), 1) : unsetenv("LC_ALL");
}

TEST(Device, TheLoopbackHasNoAddress) {
    for (const NetworkInterface& found : Device::networkInterfaces())
        EXPECT_TRUE(found.name != "lo" || found.address.empty());
}

}  // namespace
}  // namespace engine
