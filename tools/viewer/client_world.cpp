/*
 * Sets up a client in which widgets can run outside the game: a folder for its files, preferences,
 * asset paths and a scene node that carries the managers. The constructor has to finish before
 * anything uses these globals, and the destructor resets the world before it closes the
 * preferences. runFor then moves the world on in fixed steps.
 */
#include "tools/viewer/client_world.h"

#include <filesystem>
#include <fstream>
#include <iterator>
#include <stdexcept>

#include "core/content/text_manage.h"
#include "core/hub/frame_hub.h"
#include "core/resources/app_const.h"
#include "core/resources/audio_manager.h"
#include "core/resources/resource_manager.h"
#include "engine/files/preferences.h"
#include "engine/host/device.h"
#include "engine/scene/canvas.h"
#include "engine/scene/world.h"
#include "ui/panels/ui_root_manager.h"

using namespace engine;

namespace viewer {

ClientWorld::ClientWorld(const Options& options) {
    const std::string folder = std::filesystem::temp_directory_path() / "wool-gallery";
    std::filesystem::create_directories(folder);
    // Two levels above the bundles: build/bundles/ANDROID/ab gives build/bundles.
    Device::setUp("", folder, std::filesystem::path(options.bundles).parent_path().parent_path());
    Preferences::open(folder);
    AppConst::InitPath();
    Manager::AssetBundleDownloadInfo::AB_PATH = options.bundles + "/";
    nyFramework::ny_update::make();
    const Ref<Node> entrance = Node::make("entrance");
    entrance->setParent(&World::instance().sceneRoot());
    entrance->add<Manager::ResourceManager>();
    entrance->add<Manager::AudioManager>();
    entrance->add<UIRootManager>();
    Manager::ResourceManager::InitABManifestData();
    // A language is found by its asset name; one that is not in the list leaves the setting as it
    // was.
    for (std::size_t i = 0; i < TextManaage::LanType.size(); ++i)
        if (TextManaage::LanType[i].asset == options.language) TextManaage::SetLanguage(static_cast<int>(i));
}

ClientWorld::~ClientWorld() {
    World::reset();
    Preferences::close();
}

Node& ClientWorld::makeCanvas() {
    const Ref<Node> canvas = Node::make("UIRootCanvas");
    canvas->setParent(&World::instance().sceneRoot());
    canvas->setFrame({.anchorMin = {0, 0}, .anchorMax = {1, 1}});
    canvas->add<Canvas>();
    return *canvas;
}

void ClientWorld::runFor(float seconds) {
    constexpr float Frame = 1 / 60.f;
    // Any positive time gives at least one step and zero gives none; half a second takes about 30.
    for (float time = 0; time < seconds; time += Frame) World::instance().step(Frame);
}

std::string readFile(const std::string& path) {
    std::ifstream file(path);
    if (!file) throw std::runtime_error(path + " cannot be read; start the viewer in the project's folder");
    return {std::istreambuf_iterator<char>(file), {}};
}

}  // namespace viewer
