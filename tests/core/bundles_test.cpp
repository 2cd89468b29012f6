/*
 * Loads asset bundles through ResourceManager and checks dependencies, shared loads, failures and
 * the choice between packaged and downloaded copies. Most tests lay out small bundles of text
 * files, some with a manifest that lists what each bundle needs; the last one uses the game's real
 * bundles. Loads finish while the world is stepped, so callbacks note their answers in a list and
 * the tests step until enough have come.
 */
#include "engine/drawing/font_set.h"
#include "engine/elements/image.h"
#include "tests/support/content_fixture.h"

namespace {

using Manager::BundlePtr;
using Manager::ResourceManager;
using Answers = std::vector<std::string>;

class Bundles : public ContentTest {
  protected:
    // The JSON maps each bundle to the bundles it needs. Files a test wants packaged from the
    // start are placed before this call.
    void readManifest(const std::string& json) {
        packaged("ab/manifest/AssetBundleManifest.json", json);
        ResourceManager::InitABManifestData();
    }
    Manager::BundleCallback note(const std::string& who) {
        // A loaded bundle notes just the name; a null bundle notes the name, a colon and the error
        // text, as in "first:error".
        return [this, who](const BundlePtr& bundle, const std::string& error) {
            answers.push_back(who + (bundle ? "" : ":" + error));
        };
    }
    bool answered(std::size_t count) {
        return stepUntil([&] { return answers.size() >= count; });
    }
    // Counts the log lines for one bundle, so a bundle opened twice would give 2.
    long opened(const std::string& name) const { return log.count("=============== onDown " + name); }

    Answers answers;
};

TEST_F(Bundles, WaitForWhatTheyNeedEvenWhenAskedBeforeTheListIsThere) {
    packaged("ui/a.ab/text/a.txt", "");
    packaged("ui/b.ab/text/b.txt", "");
    packaged("atlas/kit.ab/text/kit.txt", "");
    readManifest(R"({"ui/a.ab": ["atlas/kit.ab"], "ui/b.ab": ["atlas/kit.ab"]})");
    // No step runs between reading the manifest and these requests, so they have to wait for it.
    // "ui/a" and "ui/a.ab" mean the same bundle and share one load, whose callbacks run in the
    // order of asking.
    ResourceManager::AsyncLoadAssetBundle("ui/a", note("first"));
    ResourceManager::AsyncLoadAssetBundle("ui/b.ab", note("other"));
    ResourceManager::AsyncLoadAssetBundle("ui/a.ab", note("second"));
    ASSERT_TRUE(answered(3));
    std::erase(answers, "other");  // another bundle, which may come before or after
    EXPECT_EQ(answers, (Answers{"first", "second"}));
    // Two bundles need the kit, yet it is opened once.
    EXPECT_EQ(opened("atlas/kit.ab"), 1);
    EXPECT_EQ(opened("ui/a.ab"), 1);

    answers.clear();
    ResourceManager::AsyncLoadAssetBundle("ui/a", note("at once"));
    // The bundle is already loaded, so the callback runs inside the call, without a step.
    EXPECT_EQ(answers, Answers{"at once"});
}

TEST_F(Bundles, FailWithWhatTheyNeedAndMayBeTriedAgain) {
    packaged("ui/a.ab/text/a.txt", "");
    readManifest(R"({"ui/a.ab": ["atlas/kit.ab"]})");
    // The needed kit does not exist, which fails both requests waiting for ui/a.
    ResourceManager::AsyncLoadAssetBundle("ui/a", note("first"));
    ResourceManager::AsyncLoadAssetBundle("ui/a", note("second"));
    ASSERT_TRUE(answered(2));
    EXPECT_EQ(answers, (Answers{"first:error", "second:error"}));

    // Once the kit is there the same request succeeds, so a failure must not be remembered.
    packaged("atlas/kit.ab/text/kit.txt", "");
    ResourceManager::AsyncLoadAssetBundle("ui/a", note("again"));
    ASSERT_TRUE(answered(3));
    EXPECT_EQ(answers.back(), "again");
}

TEST_F(Bundles, ComeFromThePackageWhenTheyWereNeverDownloaded) {
    packaged("old.ab/text/who.txt", "packaged");
    packaged("new.ab/text/who.txt", "packaged");
    persistent("new.ab/text/who.txt", "downloaded");
    // Downloaded bundles are looked for under this static path; it has to point at the folder that
    // holds the persistent copy.
    Manager::AssetBundleDownloadInfo::AB_PATH = AppConst::PersistentDataABPath();
    Answers texts;
    // Letter case and the ending do not matter: "Old" finds old.ab and "NEW.ab" finds new.ab. The
    // downloaded copy wins over the packaged one, and a missing bundle still answers, with null.
    for (const char* bundle : {"Old", "NEW.ab", "missing"})
        ResourceManager::LoadAsset<std::string>(bundle, "who", [&](const std::shared_ptr<const std::string>& text) {
            texts.push_back(text ? *text : "none");
        });
    ASSERT_TRUE(stepUntil([&] { return texts.size() == 3; }));
    // The three loads may finish in any order.
    std::ranges::sort(texts);
    EXPECT_EQ(texts, (Answers{"downloaded", "none", "packaged"}));
    EXPECT_TRUE(log.has(engine::LogLevel::Error, "加载AssetBundle失败：missing"));
}

TEST_F(Bundles, OfTheGameHoldItsScreensWithTheirPicturesAndFonts) {
    useRealBundles();
    ResourceManager::InitABManifestData();
    std::string scene;
    ResourceManager::LoadScene("scene_login", [&](const std::string& name) { scene = name; });
    // A panel that is not in its bundle must never reach the callback. The steps up to the final
    // settle give it time to do so wrongly.
    ResourceManager::LoadUI("ui/loading", "NoSuchPanel", [](auto) { FAIL(); });
    ASSERT_TRUE(stepUntil([&] { return !scene.empty(); }));
    ASSERT_TRUE(engine::World::instance().openScene(scene));
    EXPECT_FALSE(engine::FontSet::instance().empty());
    const auto images = engine::World::instance().sceneRoot().collect<engine::Image>(true);
    EXPECT_TRUE(std::ranges::any_of(images, [](const engine::Image* image) { return image->sprite() != nullptr; }));
    settle();
}

}  // namespace
