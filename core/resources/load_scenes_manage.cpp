/*
 * Switches between scenes by showing and hiding their canvases, which `CanvasList` keeps by scene
 * name. A known scene is shown at once; another is loaded as a template through `ResourceManager`
 * and then handed to `sceneLoader`. `CanvasManage` enters a canvas into the list when it is
 * created.
 */
#include "core/resources/load_scenes_manage.h"

#include "core/resources/resource_manager.h"
#include "core/resources/scene_mgr.h"
#include "core/tools/loger.h"
#include "engine/scene/world.h"

void LoadScenesManage::AddCanvas(const std::string& name, engine::Node& canvas) {
    // An entry whose canvas has been destroyed tests false and is filled anew.
    engine::Ref<engine::Node>& known = CanvasList[name];
    if (!known) known = canvas;
}

void LoadScenesManage::LoadScene(const std::string& name, Finish finish, const std::string& oldname,
                                 engine::Node* canvas) {
    scene_anme = name;
    const auto known = CanvasList.find(name);
    if (known != CanvasList.end() && known->second) {
        // One pass shows the wanted canvas and hides the others, skipping those that no longer
        // exist.
        for (const auto& [scene, shown] : CanvasList)
            if (shown) shown->setActive(scene == name);
        Loger::Debug("============已经存在scence:" + name);
        if (finish) finish(true);
        return;
    }
    if (canvas && !oldname.empty()) {
        canvas->setActive(false);
        AddCanvas(oldname, *canvas);
    }
    Loger::Debug("============不存在scence:" + name);
    Manager::ResourceManager::LoadScene(name, [finish = std::move(finish)](const std::string& loaded) {
        sceneLoader::LoadScene(
            loaded,
            [finish](bool success) {
                Loger::Debug(success ? "加载并跳转完成！" : "还未加载并跳转完成！");
                if (finish) finish(true);
            },
            true);
    });
}

void LoadScenesManage::QuitProject() {
    engine::World::instance().quit();
}

void CanvasManage::created() {
    if (node().name() == "UIRootCanvas") return LoadScenesManage::AddCanvas("scene_main", node());
    if (node().name() != "Canvas") return;
    // `pCout` must be set before the match's canvas is created; with a value other than 2 or 4 the
    // canvas is not registered.
    if (LoadScenesManage::pCout == 2) LoadScenesManage::AddCanvas("scene_game", node());
    if (LoadScenesManage::pCout == 4) LoadScenesManage::AddCanvas("scene_game4", node());
}
