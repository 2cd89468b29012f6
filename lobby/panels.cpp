/*
 * Makes the lobby's screens known to the shared UIManager, then supplies some of them with a way
 * to be filled. Every registration ties a controller class to its layer, its bundle path and the
 * name of its panel. After that, addContents gives PanelContents one function per screen name,
 * which turns a string into the call that fills that screen. The two functions that use their
 * string parse it as a number and have a fallback.
 */
#include "lobby/panels.h"

#include "core/tools/strings.h"
#include "lobby/daily/daily_spin_ctrl.h"
#include "lobby/daily/sign_in_ctrl.h"
#include "lobby/frame/binding_facebook_ctrl.h"
#include "lobby/frame/evaluate_ctrl.h"
#include "lobby/frame/home_ctrl.h"
#include "lobby/frame/main_ctrl.h"
#include "lobby/frame/settings_ctrl.h"
#include "lobby/ladder/ranking_list_ctrl.h"
#include "lobby/ladder/season_ctrl.h"
#include "lobby/ladder/segment_ctrl.h"
#include "lobby/ladder/segment_up_ctrl.h"
#include "lobby/ladder/settle_season_ctrl.h"
#include "lobby/maps/map_ctrl.h"
#include "lobby/maps/puzzle_ctrl.h"
#include "lobby/profile/select_head_frame_ctrl.h"
#include "lobby/profile/user_center_ctrl.h"
#include "lobby/profile/user_info_ctrl.h"
#include "ui/panels/panel_contents.h"
#include "ui/panels/ui_manager.h"

namespace {

using namespace HotFixProject;

/// Some panels show nothing until they know whom or what to show; the tabs' screens come with their tab.
void addContents() {
    // Both ends are included, so the values from Store to Home must follow one another without a
    // gap. The lambda copies the tab number because the loop's variable does not outlive the loop.
    for (int tab = LobbyTab::Store; tab <= LobbyTab::Home; ++tab)
        PanelContents::add(LobbyTab::screenOf(tab), [tab](const std::string&) {
            // The string is ignored, as the tab number already says what MainCtrl has to show.
            Manager::UIManager::Instance().OnMessage<Controller::MainCtrl>(Controller::MainCtrl::ShowTab, tab);
        });
    PanelContents::add(Controller::UserInfoCtrl::ClassName, [](const std::string& uid) {
        constexpr std::int64_t SomeRobot = 101;
        // The id is read with 64 bits: "205" shows player 205, and text that yields no number
        // shows player 101.
        Controller::UserInfoCtrl::showPlayer(toNumber<std::int64_t>(uid).value_or(SomeRobot));
    });
    PanelContents::add(Controller::PuzzleCtrl::ClassName, [](const std::string& map) {
        constexpr int FirstMap = 1;
        // Maps work the same way with an int: "7" opens map 7, and text that yields no number
        // opens map 1.
        Controller::PuzzleCtrl::open(toNumber<int>(map).value_or(FirstMap));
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
    panels.Register<Controller::SignInCtrl>(UILayers::Layer2, "ui/signin.ab", "SigninPanel");
    panels.Register<Controller::DailySpinCtrl>(UILayers::Layer3, "ui/dailyspin.ab", "DailySpinPanel");
    panels.Register<Controller::RankingListCtrl>(UILayers::Layer2, "ui/rankinglist.ab", "RankingListPanel");
    panels.Register<Controller::UserCenterCtrl>(UILayers::Layer2, "ui/usercenter.ab", "UserCenterPanel");
    panels.Register<Controller::SelectHeadFrameCtrl>(UILayers::Layer3, "ui/selecthead.ab", "SelectHeadPanel");
    panels.Register<Controller::MapCtrl>(UILayers::Layer2, "ui/map.ab", "MapPanel");
    panels.Register<Controller::PuzzleCtrl>(UILayers::Layer3, "ui/puzzle.ab", "PuzzlePanel");
    panels.Register<Controller::UserInfoCtrl>(UILayers::LGameUI_effect, "ui/userinfo.ab", "UserInfoPanel");
    panels.Register<Controller::BindingFacebookCtrl>(UILayers::Layer2, "ui/bindingfacebook.ab", "BindingFacebookPanel");
    // The contents find their screens by ClassName or screenOf, not by the panel names given
    // above.
    addContents();
}
