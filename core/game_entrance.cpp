/*
 * Sets up the managers and gets the game going. On creation the component resets resources and
 * audio and turns logging on; on start it prepares the paths, adds the managers to its own node
 * and loads the local configuration, whose callback starts the game manager.
 */
#include "core/game_entrance.h"

#include "core/app_const.h"
#include "core/app_link.h"
#include "core/application_manager.h"
#include "core/audio_manager.h"
#include "core/game_manager.h"
#include "core/input_manage.h"
#include "core/loger.h"
#include "core/random/ny_random.h"
#include "core/resource_manager.h"
#include "core/timed_waits.h"
#include "core/version_manager.h"
#include "engine/node.h"

void GameEntrance::created() {
    if (Manager::ResourceManager::exists()) Manager::ResourceManager::Clear();
    Manager::AudioManager::Reset();
    Loger::isDebug = true;
    Loger::init();
    ny_Random::log = [](const std::string& line) { Loger::Debug(line); };
}

void GameEntrance::start() {
    AppConst::InitPath();
    _AddManager(node());
    InitPreManager();
}

void GameEntrance::_AddManager(engine::Node& go) {
    // The flag is set and tested in one go, so a second call adds no second set of managers.
    if (std::exchange(add_mgr, true)) return;
    go.add<Manager::ResourceManager>();
    go.add<Manager::GameManager>();
    AppLink::instance().addUIRoot(go);
    go.add<Manager::AudioManager>();
    go.add<Manager::WaitForTimeManage>();
    go.add<InputManage>();
    go.add<ApplicationManager>();
}

void GameEntrance::InitPreManager() {
    Manager::VersionManager::Instance().LoadLocalConf([] {
        Loger::Debug("========== 校验版本 ========");
        // Both wait for the configuration, and the manifest data is set up before the game manager
        // starts.
        Manager::ResourceManager::InitABManifestData();
        Manager::GameManager::Instance().Init();
    });
}
