#include "lobby/panels.h"

#include "engine/host_bridge.h"
#include "lobby/binding_facebook_ctrl.h"
#include "lobby/home_ctrl.h"
#include "lobby/main_ctrl.h"
#include "lobby/settings_ctrl.h"
#include "ui/ui_manager.h"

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
