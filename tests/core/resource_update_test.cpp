/*
 * Runs ResourceUpdate against a local file host and compares what then lies in the persistent
 * folder. serve() puts a bundle on the host and adds its line to the list; run() publishes that
 * list as version 300 and steps until the update reports its end. Calls of serve() must come
 * before run(), which takes the list as it stands.
 */
#include "core/resources/resource_update.h"

#include "core/resources/version_manager.h"
#include "core/tools/md5.h"
#include "tests/support/content_fixture.h"
#include "tests/support/file_host.h"

namespace {

using Manager::ResourceUpdate;

class Update : public ContentTest {
  protected:
    // Bytes that differ from listedAs give a checksum that does not match, which is how a damaged
    // download is made.
    void serve(const std::string& bundle, const std::string& bytes, const std::string& listedAs) {
        host.put("/new/" + bundle, bytes);
        list += bundle + "|2|" + MD5::Md5String(listedAs) + "\n";
    }
    bool run(const std::string& current) {
        host.put("/new/files.txt", "300\n" + list);
        std::optional<bool> ended;
        ResourceUpdate::run(
            host.address() + "new/", VersionFile(current), [this](float now, float) { loaded = now; },
            [&](bool complete) { ended = complete; });
        EXPECT_TRUE(stepUntil([&] { return ended.has_value(); }));
        // An update that did not end fails the check above and counts as incomplete.
        return ended.value_or(false);
    }
    std::string content(const std::string& file) const {
        std::ifstream stream(AppConst::PersistentDataABPath() + file);
        return {std::istreambuf_iterator<char>(stream), {}};
    }

    FileHost host;
    std::string list;
    float loaded = 0;
};

TEST_F(Update, LoadsWhatChangedAndTakesTheNewVersion) {
    persistent("same.ab", "same");
    persistent("old.ab", "old");
    serve("same.ab", "never asked for", "same");
    serve("old.ab", "newer", "newer");
    serve("ui/fresh.ab", "fresh", "fresh");
    EXPECT_TRUE(run("200\nsame.ab|2|" + MD5::Md5String("same") + "\nold.ab|2|" + MD5::Md5String("old") + "\n"));
    EXPECT_EQ(content("same.ab") + content("old.ab") + content("ui/fresh.ab"), "samenewerfresh");
    EXPECT_EQ(host.asked("/new/same.ab"), 0);
    // Two bundles are fetched and each is listed with 2, hence 4 rather than the 10 bytes served.
    EXPECT_EQ(loaded, 4);
    EXPECT_EQ(VersionFile(content("files.txt")).fVersion, "300");
}

TEST_F(Update, WhatArrivesDamagedLeavesTheOldFileWhole) {
    persistent("old.ab", "old");
    serve("old.ab", "half of it", "all of it");
    serve("fresh.ab", "fresh", "fresh");
    // The checksum fits here, so the path alone must keep this file from being written.
    serve("../../stolen", "x", "x");
    EXPECT_FALSE(run("200\nold.ab|2|" + MD5::Md5String("old") + "\n"));
    EXPECT_EQ(content("old.ab"), "old");
    EXPECT_EQ(content("fresh.ab"), "fresh");
    EXPECT_FALSE(std::filesystem::exists(AppConst::PersistentDataABPath() + "../../stolen"));
    EXPECT_EQ(host.asked("/new/old.ab"), 2) << "one more chance";
    const VersionFile kept(content("files.txt"));
    EXPECT_EQ(kept.fVersion, "200");
    EXPECT_EQ(kept.dicAB.at("old.ab").md5, MD5::Md5String("old")) << "so that the next update loads it again";
}

}  // namespace
