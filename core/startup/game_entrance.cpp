/*
 * Prepares the process for start-up and then hands control to GameManager. created() clears what
 * an earlier opening left in the resource and audio managers and switches the log on, before
 * start() sets the paths and adds the managers. The version manager's callback comes last, because
 * GameManager::Instance() throws until its component has been added.
 */
#include "core/startup/game_entrance.h"

#include "core/hub/application_manager.h"
#include "core/hub/input_manage.h"
#include "core/hub/timed_waits.h"
#include "core/random/ny_random.h"
#include "core/resources/app_const.h"
#include "core/resources/audio_manager.h"
#include "core/resources/resource_manager.h"
#include "core/resources/version_manager.h"
#include "core/startup/app_link.h"
#include "core/startup/game_manager.h"
#include "core/tools/loger.h"
#include "engine/scene/node.h"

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
    // The flag is static, so an entrance opened again in the same process adds no second set of
    // managers.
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
        Manager::ResourceManager::InitABManifestData();
        Manager::GameManager::Instance().Init();
    });
}
