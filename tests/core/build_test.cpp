/*
 * Checks values fixed by the build: the version tag, the network address text, the settings file
 * and the storage folders. The tests share no fixture or state; the settings test alone writes
 * files, into a temporary folder.
 */
#include <gtest/gtest.h>

#include <fstream>
#include <nlohmann/json.hpp>

#include "core/resources/app_const.h"
#include "core/resources/build_info.h"
#include "core/settings/settings.h"
#include "tests/support/temp_folder.h"

namespace {

// The tag is the number in base 20 with the lowest digit first: 459 = 1 * 400 + 2 * 20 + 19 gives
// j, 2, 1. A small number is padded to two digits, so 7 becomes "70".
TEST(Build, TagIsWrittenLowestDigitFirst) {
    const std::string digits = "0123456789abcdefghij";
    EXPECT_EQ(AConst::buildTag(7, digits), "70");
    EXPECT_EQ(AConst::buildTag(20, digits), "01");
    EXPECT_EQ(AConst::buildTag(400 + 2 * 20 + 19, digits), "j21");
    EXPECT_EQ(AConst::buildTag(AConst::pVersion, digits).size(), 9u);
}

TEST(Build, NetworkAddress) {
    using Interfaces = std::vector<engine::NetworkInterface>;
    EXPECT_EQ(AConst::macAddress({}), "");
    EXPECT_EQ(AConst::macAddress({{"lo", ""}, {"eth0", "0a:1b:2c:3d:4e:5f"}, {"eth1", "ff"}}), "0a1b2c3d4e5f");
    // An address on eth1 is not taken as a substitute when the interfaces before it have none; the
    // result stays empty.
    EXPECT_EQ(AConst::macAddress(Interfaces{{"lo", ""}, {"en0", ""}, {"eth1", "ff"}}), "");
}

TEST(Build, SettingsAreReadWholeOrNotAtAll) {
    const std::string original = std::string(TEST_DATA) + "/../../settings.json";
    const Settings settings = Settings::read(original);
    // The gateway in the real settings may hold no lowercase letter, so a host name written in
    // them fails here.
    EXPECT_EQ(settings.startGateway.find_first_of("abcdefghijklmnopqrstuvwxyz"), std::string::npos);

    std::ifstream file(original);
    const nlohmann::json good = nlohmann::json::parse(file);
    const TempFolder folder("settings");
    // Each patch spoils one value of otherwise good settings. In a merge patch null removes the
    // key, 65536 is one above the highest port, and the last one repeats a single digit twenty
    // times, which could not tell tags apart.
    for (const char* patch : {R"({"httpPort": null})", R"({"httpPort": 65536})", R"({"packageId": 5})",
                              R"({"buildTagDigits": "00000000000000000000"})"}) {
        nlohmann::json bad = good;
        bad.merge_patch(nlohmann::json::parse(patch));
        // The JSON library's own exceptions do not derive from std::runtime_error, so read has to
        // turn them into one.
        EXPECT_THROW(Settings::read(folder.write("settings.json", bad.dump())), std::runtime_error) << patch;
    }
    EXPECT_THROW(Settings::read("/nowhere"), std::runtime_error);
}

TEST(Build, StoragePlaces) {
    // The paths are set up here, before they are asked for. Each ends in a slash, so that a bundle
    // name can be appended directly.
    AppConst::InitPath();
    EXPECT_EQ(AppConst::PersistentDataPath(), engine::Device::dataFolder() + "/vorn/");
    EXPECT_EQ(AppConst::PersistentDataABPath(), engine::Device::dataFolder() + "/vorn/ab/");
    EXPECT_EQ(AppConst::StreamingAssetsABPath(), engine::Device::assetFolder() + "/ANDROID/ab/");
}

}  // namespace
