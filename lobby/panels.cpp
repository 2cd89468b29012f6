#include "lobby/panels.h"

#include "lobby/frame/binding_facebook_ctrl.h"
#include "lobby/frame/evaluate_ctrl.h"
#include "lobby/frame/home_ctrl.h"
#include "lobby/frame/main_ctrl.h"
#include "lobby/frame/settings_ctrl.h"
#include "lobby/ladder/season_ctrl.h"
#include "lobby/ladder/segment_ctrl.h"
#include "lobby/ladder/segment_up_ctrl.h"
#include "lobby/ladder/settle_season_ctrl.h"
#include "lobby/profile/user_info_ctrl.h"
#include "ui/panels/panel_contents.h"
#include "ui/panels/ui_manager.h"

namespace {

using namespace HotFixProject;

/// Some panels show nothing until they know whom or what to show.
void addContents() {
    PanelContents::add(Controller::UserInfoCtrl::ClassName, [](const std::string& uid) {
        constexpr const char* SomeRobot = "101";
        Manager::UIManager::Instance().Open<Controller::UserInfoCtrl>();
        Manager::UIManager::Instance().OnMessage<Controller::UserInfoCtrl>(Controller::UserInfoCtrl::Uid,
                                                                           std::stoll(uid.empty() ? SomeRobot : uid));
    });
}

}  // namespace

void registerLobbyPanels() {
    Manager::UIManager& panels = Manager::UIManager::Instance();
    panels.Register<Controller::MainCtrl>(UILayers::Layer1, "ui/main.ab", "MainPanel");
    panels.Register<Controller::HomeCtrl>(UILayers::Layer0, "ui/home.ab", "HomePanel");
    panels.Register<Controller::SegmentCtrl>(UILayers::Layer0, "ui/segment.ab", "SegmentPanel");
    panels.Register<Controller::SegmentUpCtrl>(UILayers::Layer4, "ui/segmentup.ab", "SegmentUpPanel");
    panels.Register<Controller::SeasonCtrl>(UILayers::Layer2, "ui/season.ab", "SeasonPanel");
    panels.Register<Controller::SettleSeasonCtrl>(UILayers::Layer4, "ui/settleseason.ab", "SettleSeasonPanel");
    panels.Register<Controller::SettingsCtrl>(UILayers::LGame_CtrlUI, "ui/settings.ab", "SettingsPanel");
    panels.Register<Controller::EvaluateCtrl>(UILayers::Layer4, "ui/evaluate.ab", "EvaluatePanel");
    panels.Register<Controller::UserInfoCtrl>(UILayers::LGameUI_effect, "ui/userinfo.ab", "UserInfoPanel");
    panels.Register<Controller::BindingFacebookCtrl>(UILayers::Layer2, "ui/bindingfacebook.ab", "BindingFacebookPanel");
    addContents();
}
