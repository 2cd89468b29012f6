/*
 * Packs small bundles into a temporary folder, opens them and asks for their assets by type and
 * name. Bundle::open and load answer through callbacks in a later frame, so those tests step the
 * world, while openNow and loadNow answer at once. Sprites can also be found by name alone through
 * findSprite, for as long as a bundle that has them is open. The fixture counts logged errors,
 * which tells what is merely absent from what is damaged.
 */
#include "engine/files/bundle.h"

#include <gtest/gtest.h>

#include <thread>

#include "engine/base/log.h"
#include "engine/drawing/texture.h"
#include "engine/host/audio.h"
#include "tests/support/bundle_file.h"
#include "tests/support/frames.h"
#include "tests/support/pictures.h"

namespace engine {
namespace {

class Bundles : public testing::Test {
  protected:
    Bundles() {
        // The listener refers to this fixture, so the destructor has to remove it.
        listener_ = addLogListener([this](LogLevel level, const std::string&) { errors += level == LogLevel::Error; });
    }
    ~Bundles() override {
        removeLogListener(listener_);
        World::reset();
    }

    TempFolder folder{"bundles"};
    // Atomic because errors may be logged from a thread other than the main one.
    std::atomic<int> errors = 0;

  private:
    std::uint64_t listener_;
};

// The star lies at 8, 4 and measures 16 by 8 pixels, on a page that the tests make 32 by 16. Its
// units give it the size 8 by 4 in the game.
const std::string OneSprite =
    R"({"pages":["ui-0.png"],"sprites":{"star":{"page":0,"x":8,"y":4,"w":16,"h":8,"units":[8,4]}}})";

TEST_F(Bundles, GiveAssetsByTypeAndNameInALaterFrame) {
    const std::string path = packBundle(folder, "ui",
                                        {{"atlas/ui.json", OneSprite},
                                         {"atlas/ui-0.png", makePng(32, 16)},
                                         {"text/star.txt", "a star's text"},
                                         {"material/star.json", R"({"grey":true})"},
                                         {"curve/star.json", R"({"keys":[[0,0,0,0],[2,10,0,0]]})"}});
    std::shared_ptr<Bundle> bundle;
    Bundle::open(path, [&](std::shared_ptr<Bundle> opened) { bundle = std::move(opened); });
    // Even a tiny bundle must not be handed over within the call, so callers can rely on their own
    // code running on first.
    EXPECT_FALSE(bundle);
    ASSERT_TRUE(stepUntil([&] { return bundle != nullptr; }));

    std::string answers;
    // The same name stands for a text, a material, a curve and a sprite here; the type asked for
    // decides between them.
    bundle->load<std::string>("star", [&](auto text) { answers += text ? *text : "none"; });
    EXPECT_EQ(answers, "");
    ASSERT_TRUE(stepUntil([&] { return !answers.empty(); }));
    EXPECT_EQ(answers, "a star's text");
    EXPECT_EQ(bundle->loadNow<Curve>("star")->length(), 2);
    EXPECT_TRUE(bundle->loadNow<Material>("star")->grey);
    // There is no star of these types and no moon at all. That gives null and, as the count at the
    // end shows, no error.
    EXPECT_FALSE(bundle->loadNow<Template>("star"));
    EXPECT_FALSE(bundle->loadNow<Puppet>("star"));
    EXPECT_FALSE(bundle->loadNow<AudioClip>("star"));
    EXPECT_FALSE(bundle->loadNow<Sprite>("moon"));

    const SpritePtr star = bundle->loadNow<Sprite>("star");
    ASSERT_TRUE(star);
    EXPECT_EQ(star->size, Vec2(8, 4));
    // Texture coordinates are shares of the page: 8 / 32 is .25, and the height is 8 / 16, or .5.
    EXPECT_EQ(star->uv.x, .25f);
    EXPECT_EQ(star->uv.h, .5f);
    EXPECT_EQ(findSprite("star"), star);
    // The sprite is still held by the test, but its name has to go with the bundle.
    bundle->unload();
    EXPECT_FALSE(findSprite("star"));
    EXPECT_EQ(errors, 0);
}

TEST_F(Bundles, WhatACallbackHoldsEndsOnTheMainThread) {
    // Remembers the thread it was made on and counts itself when it is destroyed on another one.
    // The counter is atomic since that could happen off the main thread.
    struct Guest {
        std::atomic<int>& astray;
        std::thread::id home = std::this_thread::get_id();
        ~Guest() { astray += std::this_thread::get_id() != home; }
    };
    std::atomic<int> astray = 0;
    const auto bundle = Bundle::openNow(packBundle(folder, "ui", {{"text/star.txt", "a star's text"}}));
    // Now and then the main thread is done before the other one has tidied up.
    for (int i = 0; i < 500; ++i) {
        // The callback is the only owner of its guest once handed over, so the guest ends where
        // the last copy of the callback does.
        bool answered = false;
        bundle->load<std::string>(
            "star", [&answered, guest = std::make_shared<Guest>(astray)](const auto&) { answered = true; });
        while (!answered) World::instance().step(0);
    }
    EXPECT_EQ(astray, 0);
}

TEST_F(Bundles, ANameOfTwoBundlesIsFoundAsLongAsOneIsOpen) {
    const std::map<std::string, std::string> files = {{"atlas/ui.json", OneSprite},
                                                      {"atlas/ui-0.png", makePng(32, 16)}};
    const std::shared_ptr<Bundle> first = Bundle::openNow(packBundle(folder, "first", files));
    const std::shared_ptr<Bundle> second = Bundle::openNow(packBundle(folder, "second", files));
    ASSERT_TRUE(first && second);
    // The one opened later goes first, so the name has to lead back to the sprite of the bundle
    // that is still open.
    second->unload();
    EXPECT_EQ(findSprite("star"), first->loadNow<Sprite>("star"));
    first->unload();
    EXPECT_FALSE(findSprite("star"));
}

TEST_F(Bundles, DamagedFilesAreLoggedAndAbsent) {
    const std::string whole = packBundle(folder, "whole", {{"text/a.txt", std::string(5000, 'a')}});
    // Written only to get a path; the copy then replaces the contents, which is why it must be
    // allowed to overwrite, and the forced size of 3000 bytes spoils the file.
    const std::string cut = folder.write("cut.ab", std::string(3000, 'P'));
    std::filesystem::copy_file(whole, cut, std::filesystem::copy_options::overwrite_existing);
    std::filesystem::resize_file(cut, 3000);
    // The sprite would reach from 8 to 107 on a page that is 32 pixels wide.
    const std::string outside =
        R"({"pages":["p-0.png"],"sprites":{"s":{"page":0,"x":8,"y":4,"w":99,"h":8,"units":[8,4]}}})";
    const std::string page = makePng(32, 16);
    // In turn: no such file, a spoiled one, JSON that breaks off, a page that is named but not
    // packed, and a sprite that leaves its page.
    const std::string broken[] = {
        folder.path / "missing.ab",
        cut,
        packBundle(folder, "no-json", {{"atlas/p.json", "{"}, {"atlas/p-0.png", page}}),
        packBundle(folder, "no-page", {{"atlas/p.json", OneSprite}}),
        packBundle(folder, "outside", {{"atlas/p.json", outside}, {"atlas/p-0.png", page}}),
    };
    int expected = 0;
    for (const std::string& path : broken) {
        EXPECT_FALSE(Bundle::openNow(path)) << path;
        // Each of them must log exactly one error, neither none nor several.
        EXPECT_EQ(errors, ++expected) << path;
    }

    // Damage inside single assets does not keep the bundle from opening. It shows when the asset
    // is loaded, with null and one error for each.
    const std::shared_ptr<Bundle> bundle = Bundle::openNow(packBundle(folder, "assets",
                                                                      {{"curve/c.json", R"({"keys":[[0,"x"]]})"},
                                                                       {"template/t.xml", "<screen"},
                                                                       {"puppet/p.json", "[]"},
                                                                       {"clip/s.ogg", "OggS"}}));
    ASSERT_TRUE(bundle);
    EXPECT_FALSE(bundle->loadNow<Curve>("c"));
    EXPECT_FALSE(bundle->loadNow<Template>("t"));
    EXPECT_FALSE(bundle->loadNow<Puppet>("p"));
    EXPECT_FALSE(bundle->loadNow<AudioClip>("s"));
    EXPECT_EQ(errors, expected + 4);
}

}  // namespace
}  // namespace engine
