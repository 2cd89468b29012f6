/*
 * Tests how the game picks between the downloaded and the packaged set of bundles. A VersionFile
 * is parsed from text, VersionManager::choose compares two of them, and LoadLocalConf acts on the
 * choice with real files: it may delete the old set, leaves the chosen folder in AB_PATH and calls
 * back.
 */
#include "core/resources/version_manager.h"
#include "tests/support/content_fixture.h"

namespace {

using Manager::VersionManager;
using Choice = VersionManager::Choice;

TEST(VersionFile, ReadsBothLineEndsAndSkipsWhatIsNoBundle) {
    // Two entries survive: `short` lacks a field, and the second sound.ab loses to the first. A
    // size that is no number counts as 0 but keeps the entry.
    const VersionFile list("7\r\nsound.ab|12.5|abc\r\nshort|1\r\nodd.ab|much|def\nsound.ab|1|second\n\n");
    EXPECT_EQ(list.fVersion, "7");
    ASSERT_EQ(list.dicAB.size(), 2u);
    EXPECT_EQ(list.dicAB.at("sound.ab").md5, "abc");
    EXPECT_EQ(list.dicAB.at("sound.ab").fileSize, 12.5f);
    EXPECT_EQ(list.dicAB.at("odd.ab").fileSize, 0);
    EXPECT_EQ(VersionFile(list.ToString()).dicAB.size(), 2u);
}

TEST(VersionManager, ChoosesASetThatWorks) {
    const auto list = [](const char* text) { return text ? std::optional(VersionFile(text)) : std::nullopt; };
    struct Case {
        const char *persistent, *packaged;
        Choice choice;
    };
    // Versions compare as numbers: 99 is older than 200, though as text it would come later. Where
    // one of two versions is no number, or too large for one, the packaged set wins unless the
    // texts are equal.
    for (const auto& [persistent, packaged, choice] : {
             Case{nullptr, "200", Choice::Packaged},
             Case{"200", "200", Choice::Persistent},
             Case{"100", "200", Choice::PackagedOnly},
             Case{"300", "200", Choice::Persistent},
             Case{"99", "200", Choice::PackagedOnly},
             Case{"1.0.3", "200", Choice::Packaged},
             Case{"1.0.3", "1.0.3", Choice::Persistent},
             Case{"\nsound.ab|1|a", "200", Choice::Packaged},
             Case{"<html>", "200", Choice::Packaged},
             Case{"100", "dev", Choice::Packaged},
             Case{"99999999999999999999", "200", Choice::Packaged},
             Case{"100", nullptr, Choice::Persistent},
             Case{nullptr, nullptr, Choice::None},
         })
        EXPECT_EQ(VersionManager::choose(list(persistent), list(packaged)), choice)
            << (persistent ? persistent : "none") << " / " << (packaged ? packaged : "none");
}

class LocalConf : public ContentTest {
  protected:
    /// The folder that was chosen.
    std::string load() {
        bool done = false;
        VersionManager::Instance().LoadLocalConf([&] { done = true; });
        EXPECT_TRUE(stepUntil([&] { return done; }));
        return Manager::AssetBundleDownloadInfo::AB_PATH;
    }
    bool exists(const std::string& file) const { return std::filesystem::exists(folder.path / file); }
};

TEST_F(LocalConf, DeletesAnOldSetAndNothingElse) {
    packaged("files.txt", "200\n");
    persistent("sound.ab", "old");
    persistent("unlisted.ab", "kept");
    write("data/precious", "kept");
    // The list also names paths that lead out of the folder, the folder itself and a missing file;
    // these must be skipped without stopping the deletion of sound.ab.
    persistent("files.txt", "100\nsound.ab|1|a\n../../precious|1|a\ngone.ab|1|a\n.|1|a\n" +
                                (folder.path / "data/precious").string() + "|1|a\n");
    EXPECT_EQ(load(), AppConst::StreamingAssetsABPath());
    EXPECT_FALSE(exists("data/vorn/ab/sound.ab") || exists("data/vorn/ab/files.txt"));
    EXPECT_TRUE(exists("data/vorn/ab/unlisted.ab") && exists("data/precious"));
}

TEST_F(LocalConf, AnEmptyDownloadedListDoesNotStopTheStart) {
    packaged("files.txt", "200\n");
    persistent("files.txt", "");
    EXPECT_EQ(load(), AppConst::StreamingAssetsABPath());
    // Unlike an older list, an empty one is passed over and stays on the disk.
    EXPECT_TRUE(exists("data/vorn/ab/files.txt"));
}

TEST_F(LocalConf, WaitsUntilThereIsASet) {
    bool done = false;
    VersionManager::Instance().LoadLocalConf([&] { done = true; });
    EXPECT_TRUE(stepUntil([&] { return log.count("no bundles: neither list could be read") > 0; }));
    // The list appears only after the first failure was logged, so loading has to keep trying.
    packaged("files.txt", "200\n");
    EXPECT_TRUE(stepUntil([&] { return done; }, 0.3f));
}

}  // namespace
