#include "app/scene_main.h"

#include <memory>
#include <string>
#include <utility>

#include "core/content_ids.h"
#include "core/data_manager.h"
#include "core/frame_hub.h"
#include "core/loger.h"
#include "core/scene_mgr.h"
#include "ui/ui_manager.h"

using HotFixProject::Manager::SceneMgr;
using HotFixProject::Manager::UIManager;

namespace {

constexpr int LobbyMusic = 1_sound;

bool isRegistered(const std::string& panel) {
    return UIManager::Instance().isRegistered(panel);
}

}  // namespace

void scene_main::init() {
    Loger::Debug("========= scene_main 初始化=============");
    UIManager::Instance().Init();
    DataManager::PlaySound(LobbyMusic, -1);

    // The lobby opens when the panels that it cannot do without are there.
    const auto missing = std::make_shared<int>(0);
    std::vector<std::string> needed;
    for (const char* panel : {"MainCtrl", "InviteRoomCtrl"})
        if (isRegistered(panel)) needed.push_back(panel);
    *missing = static_cast<int>(needed.size());
    for (const std::string& panel : needed)
        UIManager::Instance().PreLoad(panel, [missing](bool) {
            if (--*missing == 0) enter();
        });
    if (needed.empty()) enter();
}

void scene_main::enter() {
    for (const char* panel : {"HomeCtrl", "MainCtrl"})
        if (isRegistered(panel)) UIManager::Instance().Open(panel);
    preload_ui();
    if (const auto first = std::exchange(onFirstEnter, nullptr)) first();
}

void scene_main::preload_ui() {
    nyFramework::ny_update::doLater(
        "scene_main_preload_ui",
        [] {
            UIManager& panels = UIManager::Instance();
            for (const char* panel :
                 {"LoadingCtrl", "PropCtrl", "GoodsCtrl", "UserCenterCtrl", "ChatRoomCtrl", "SocialCtrl"}) {
                const auto known = panels.GetCtrl(panel, false);
                // One that is on its way to be shown must not become a hidden one.
                const bool loading = known && known->State == HotFixProject::Manager::UIState::Loading;
                if (isRegistered(panel) && !loading) panels.PreLoad(panel);
            }
            SceneMgr::PreLoad("scene_game");
        },
        0);
}
