#include "app/client.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <iostream>
#include <thread>

#include "account/account_steps.h"
#include "app/game.h"
#include "app/links.h"
#include "app/steps.h"
#include "app/test_commands.h"
#include "core/resources/resource_manager.h"
#include "core/settings/settings.h"
#include "core/startup/app_link.h"
#include "core/startup/core_steps.h"
#include "core/startup/game_manager.h"
#include "core/startup/scene_parts.h"
#include "desktop/desktop_phone.h"
#include "economy/panels.h"
#include "economy/steps.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/drawing/font_set.h"
#include "engine/drawing/texture.h"
#include "engine/files/bundle.h"
#include "engine/files/preferences.h"
#include "engine/host/device.h"
#include "engine/host/main_loop.h"
#include "engine/host/step_door.h"
#include "engine/host/window.h"
#include "engine/scene/world.h"
#include "lobby/panels.h"
#include "match/panels.h"
#include "match/search/match_part.h"
#include "match/steps.h"
#include "match/tutorial/tutorial.h"
#include "net/net_steps.h"
#include "progress/steps.h"
#include "social/panels.h"
#include "social/steps.h"
#include "ui/panels/panels.h"
#include "ui/panels/ui_manager.h"
#include "voice/sdk_zego.h"
#include "voice/steps.h"

using HotFixProject::Manager::UIManager;

namespace {

/// Without a window the picture is taken when the wanted scene stands, or else after the wanted time.
int takePicture(engine::Window& window, const ClientOptions& options) {
    engine::World& world = engine::World::instance();
    engine::FramePace pace(engine::monotonicSeconds());
    const bool awaitsScene = !options.until.empty();
    const double end = engine::monotonicSeconds() + options.shotAfter.value_or(awaitsScene ? 120 : 5);
    // A scene needs a moment until its panels have come, with all that the server tells them. On a busy machine frames
    // are long, and a second holds few of them.
    constexpr float settleSeconds = 4, longestFrame = .05f;
    float settled = 0;
    const auto stands = [&] {
        return settled >= settleSeconds && (options.until != "scene_main" || UIManager::Instance().allShown());
    };
    while (!stands() && engine::monotonicSeconds() < end) {
        std::this_thread::sleep_for(std::chrono::duration<double>(std::max(0., pace.wait(engine::monotonicSeconds()))));
        // Ctrl+C comes as a closed window.
        if (!window.handleEvents()) return 1;
        const float seconds = pace.begin(engine::monotonicSeconds());
        world.step(seconds);
        window.draw();
        // A match of four has a scene of its own, called after that of two.
        if (awaitsScene && AppLink::instance().isInit && world.activeScene().starts_with(options.until))
            settled += std::min(seconds, longestFrame);
    }
    window.savePicture(options.shot);
    if (!awaitsScene || stands()) return 0;
    std::cerr << "The client did not get to " << options.until << " in time.\n";
    return 1;
}

/// The terminal belongs to the player: only errors show there.
void logInto(const std::string& path) {
    engine::setLogFile(path);
    engine::addLogListener([](engine::LogLevel level, const std::string& text) {
        // The client always tells its folders as errors, each behind a line.
        if (level == engine::LogLevel::Error && !text.starts_with("------")) std::cerr << "error: " << text << '\n';
    });
}

std::string environmentOr(const char* name, const std::string& otherwise) {
    const char* value = std::getenv(name);
    return value && *value ? value : otherwise;
}

std::string packagedPath(const std::string& name) {
    return engine::Device::assetFolder() + "/ANDROID/ab/" + name + ".ab";
}

std::shared_ptr<engine::Bundle> openPackaged(const std::string& name) {
    const std::string path = packagedPath(name);
    std::shared_ptr<engine::Bundle> bundle = engine::Bundle::openNow(path);
    if (!bundle) throw std::runtime_error(path + " is missing; ./play packs it");
    return bundle;
}

void prepareFonts() {
    engine::loadFonts(*openPackaged("font"));
    engine::FontSet& fonts = engine::FontSet::instance();
    fonts.fetchEmoji = [] {
        Manager::ResourceManager::AsyncLoadAssetBundle("emoji.ab", [](const auto&, const std::string&) {});
    };
    fonts.fetchScript = [](const std::string& script) {
        // Nobody brings fonts for scripts that died out.
        const std::string name = "font/" + script;
        if (std::filesystem::exists(packagedPath(name))) engine::loadFonts(*openPackaged(name));
    };
}

/// Tells the lower modules of what the higher ones bring: answers, panels and start-up steps.
void introduceModules(const ClientOptions& options) {
    fillLinks();
    registerUiParts();
    registerUiPanels();
    registerEconomyPanels();
    registerMatchPanels();
    registerLobbyPanels();
    registerSocialPanels();
    fillCoreSteps();
    registerNetSteps();
    registerAccountSteps();
    registerVoiceSteps({options.microphone, options.speaker});
    registerEconomySteps();
    registerProgressSteps();
    registerMatchSteps();
    registerSocialSteps();
    registerAppSteps();
}

/// The entrance comes with the client: from there on it loads its scenes itself.
void openEntrance(const std::shared_ptr<engine::Bundle>& bundle) {
    registerSceneParts([bundle](const std::string& name) { return bundle->loadNow<engine::Curve>(name); });
    engine::World::instance().addScene(
        "Entrance", [bundle](engine::Node& root) { bundle->loadNow<engine::Template>("Entrance")->makeInto(root); });
    engine::World::instance().openScene("Entrance");
}

}  // namespace

int runClient(const ClientOptions& options) {
    if (!options.log.empty()) logInto(options.log);
    Settings::current() = Settings::read(options.settings);
    Manager::GameManager::TEST = Settings::current().testBuild.has_value();
    const std::string data = environmentOr("XDG_DATA_HOME", environmentOr("HOME", ".") + "/.local/share");
    engine::Device::setUp(options.as, data + "/wool_duel", "build/bundles");
    // Nobody can sign in without it: who has a fault there is told now, not asked to wait for ever.
    engine::Device::uniqueId();
    engine::Preferences::open(engine::Device::dataFolder());

    int width = 0, height = 0;
    if (std::sscanf(options.size.c_str(), "%dx%d", &width, &height) != 2)
        throw std::runtime_error("a size is like 750x1334");
    const bool hidden = options.steps || !options.shot.empty();
    engine::Window window({.title = options.as.empty() ? "Wool Duel" : options.as + " - Wool Duel",
                           .width = width,
                           .height = height,
                           .hidden = hidden,
                           .place = hidden ? 0 : engine::Device::place()});
    prepareFonts();

    engine::HostBridge::setInstance(std::make_unique<DesktopPhone>(options.invited));
    introduceModules(options);
    // Who asks for something particular wants to see that, not a welcome.
    if (!hidden && !options.match && options.open.empty()) registerTutorial();
    if (options.match) askForMatchInLobby(options.match);
    if (!options.open.empty()) openInLobby(options.open);
    openEntrance(openPackaged("scene/entrance"));

    int result = 0;
    if (options.steps) {
        addTestCommands();
        engine::runSteps(window, std::cin, std::cout);
    } else if (!options.shot.empty()) {
        result = takePicture(window, options);
    } else {
        engine::runFrames(window);
    }
    SDK::sdk_Zego::Destroy();
    engine::World::reset();
    engine::dropAllTextures();
    engine::Preferences::close();
    return result;
}
