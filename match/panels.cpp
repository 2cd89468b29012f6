#include "match/panels.h"

#include "match/search/matching_ctrl.h"
#include "match/search/place_bets_icon_ctrl.h"
#include "match/search/prop_ctrl.h"
#include "ui/panels/ui_manager.h"

void registerMatchPanels() {
    using namespace HotFixProject;
    Manager::UIManager& panels = Manager::UIManager::Instance();
    panels.Register<Controller::Match2Ctrl>(UILayers::LGame_CtrlUI, "ui/match2.ab", "Match2Panel");
    panels.Register<Controller::Match4Ctrl>(UILayers::Layer2, "ui/match4.ab", "Match4Panel");
    panels.Register<Controller::PropCtrl>(UILayers::Layer2, "ui/prop.ab", "PropPanel");
    panels.Register<Controller::PlaceBetsIconCtrl>(UILayers::Layer3, "ui/placebetsicon.ab", "PlaceBetsIconPanel");
}
