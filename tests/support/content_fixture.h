/*
 * Gives each test a fresh world whose device, preferences and bundle path are set up anew. The
 * constructor makes the folders first, points the device and preferences at them, and only then
 * builds the frame hub and the resource manager. Tests put files into the packaged or the
 * persistent bundle folder, and the destructor takes the shared state down again.
 */
#pragma once

#include <gtest/gtest.h>

#include "core/hub/frame_hub.h"
#include "core/resources/app_const.h"
#include "core/resources/asset_bundle_download.h"
#include "core/resources/resource_manager.h"
#include "engine/files/preferences.h"
#include "engine/host/device.h"
#include "tests/support/frames.h"
#include "tests/support/log_lines.h"
#include "tests/support/temp_folder.h"

/// A world with a frame hub and a resource manager, on an empty device of its own. A bundle may be a folder.
class ContentTest : public testing::Test {
  protected:
    // Named after the running test, so tests with different names get different folders.
    ContentTest() : folder(testing::UnitTest::GetInstance()->current_test_info()->name()) {
        std::filesystem::create_directories(folder.path / "data/vorn/ab");
        std::filesystem::create_directories(folder.path / "assets/ANDROID/ab");
        engine::Device::setUp("", folder.path / "data", folder.path / "assets");
        engine::Preferences::open(folder.path / "data");
        engine::World::reset();
        nyFramework::ny_update::make();
        AppConst::InitPath();
        // Set again for every test, which also undoes an earlier useRealBundles.
        Manager::AssetBundleDownloadInfo::AB_PATH = AppConst::StreamingAssetsABPath();
        add("managers").add<Manager::ResourceManager>();
    }
    ~ContentTest() override {
        engine::World::reset();
        engine::Preferences::close();
        // The device is global, so it is turned away from this test's folder before that member is
        // destroyed.
        engine::Device::setUp("", testing::TempDir(), testing::TempDir());
    }

    static engine::Node& add(const std::string& name) {
        engine::Node& node = *engine::Node::make(name);
        node.setParent(&engine::World::instance().sceneRoot());
        return node;
    }
    /// The game's own bundles, as the packer made them.
    static void useRealBundles() { Manager::AssetBundleDownloadInfo::AB_PATH = std::string(BUNDLES) + "/ANDROID/ab/"; }

    void packaged(const std::string& file, const std::string& text) const { write("assets/ANDROID/ab/" + file, text); }
    void persistent(const std::string& file, const std::string& text) const { write("data/vorn/ab/" + file, text); }
    // Takes a path relative to the test's folder and makes missing parents, so "a/b.txt" works as
    // a bundle's file name.
    void write(const std::string& file, const std::string& text) const {
        std::filesystem::create_directories((folder.path / file).parent_path());
        folder.write(file, text);
    }

    const TempFolder folder;
    LogLines log;
};
