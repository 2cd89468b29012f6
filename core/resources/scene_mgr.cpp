#include "core/resources/scene_mgr.h"

#include <utility>

#include "core/hub/frame_hub.h"
#include "core/resources/resource_manager.h"
#include "core/tools/loger.h"
#include "engine/scene/world.h"

void sceneLoader::LoadScene(const std::string& name, Finish finish, bool reserve) {
    static std::uint64_t listener = 0;
    engine::World::instance().removeSceneListener(listener);
    listener = engine::World::instance().onSceneChanged([name, finish = std::move(finish)](const std::string& active) {
        if (active == name && finish) finish(true);
    });
    scene_anme = name;
    // In the next frame: whoever asks may stand in the scene that ends.
    engine::World::instance().post([name, reserve] {
        engine::log(engine::LogLevel::Debug, "LoadScene: " + name);
        engine::World& world = engine::World::instance();
        const auto beside = reserve ? world.loadBeside(name) : nullptr;
        if (beside)
            beside->activate();
        else if (reserve || !world.openScene(name))
            Loger::Error("there is no scene " + name);
    });
}

namespace HotFixProject::Manager {

void SceneMgr::LoadScene(const std::string& sName, Finish finish) {
    Loger::Debug("========= LoadScene：" + sName);
    sceneName = sName;
    onFinish = std::move(finish);
    waiting = true;
    if (sceneName_preLoad != sName)
        PreLoad(sName);
    else if (preLoaded)
        open(sName);
}

void SceneMgr::open(const std::string& sName) {
    if (sceneName_preLoad == sName) sceneName_preLoad.clear();
    waiting = false;
    sceneLoader::LoadScene(sName, std::exchange(onFinish, nullptr));
}

void SceneMgr::PreLoad(const std::string& sName, Finish finish) {
    Loger::Debug("preLoadScene:" + sName);
    if (sceneName_preLoad == sName) return;
    sceneName_preLoad = sName;
    preLoaded = false;
    const auto arrived = [finish = std::move(finish)](const std::string& loaded) {
        Loger::Debug("preLoad finish:" + loaded);
        if (loaded == sceneName_preLoad) preLoaded = true;
        if (finish) finish(true);
        if (waiting && loaded == sceneName) open(loaded);
    };
    ::Manager::ResourceManager::LoadScene(sName, arrived, [sName] { failed(sName); });
}

/// The next one who wants the scene tries again, and a switch that waits for it does so by itself.
void SceneMgr::failed(const std::string& sName) {
    if (sceneName_preLoad == sName) sceneName_preLoad.clear();
    nyFramework::ny_update::doLater(
        "SceneMgr",
        [sName] {
            if (waiting && sceneName == sName) PreLoad(sName);
        },
        2);
}

}  // namespace HotFixProject::Manager
