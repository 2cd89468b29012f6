#include "lobby/panels.h"

#include "engine/host/host_bridge.h"
#include "lobby/frame/binding_facebook_ctrl.h"
#include "lobby/frame/home_ctrl.h"
#include "lobby/frame/main_ctrl.h"
#include "lobby/frame/settings_ctrl.h"
#include "ui/panels/ui_manager.h"

void registerLobbyPanels() {
    using namespace HotFixProject;
    Manager::UIManager& panels = Manager::UIManager::Instance();
    panels.Register<Controller::MainCtrl>(UILayers::Layer1, "ui/main.ab", "MainPanel");
    panels.Register<Controller::HomeCtrl>(UILayers::Layer0, "ui/home.ab", "HomePanel");
    panels.Register<Controller::SettingsCtrl>(UILayers::LGame_CtrlUI, "ui/settings.ab", "SettingsPanel");
    if (engine::HostBridge::instance().hasSocialAccounts())
        panels.Register<Controller::BindingFacebookCtrl>(UILayers::Layer2, "ui/bindingfacebook.ab",
                                                         "BindingFacebookPanel");
}
