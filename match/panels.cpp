#include "match/panels.h"

#include "core/tools/number_parser.h"
#include "match/guide/guide_part.h"
#include "match/play/hud_panels.h"
#include "match/search/matching_ctrl.h"
#include "match/search/place_bets_icon_ctrl.h"
#include "match/search/prop_ctrl.h"
#include "match/tutorial/tutorial.h"
#include "ui/panels/panel_contents.h"
#include "ui/panels/ui_manager.h"

void registerMatchPanels() {
    using namespace HotFixProject;
    Manager::UIManager& panels = Manager::UIManager::Instance();
    panels.Register<Controller::GuideCtrl>(UILayers::LayerGuide, "ui/guide.ab", "GuidePanel");
    // A step by its number, also for who has passed it long ago.
    PanelContents::add(Controller::GuideCtrl::ClassName, [](const std::string& step) {
        registerTutorial();
        if (!step.empty()) GuidePart::GuideStep = nyFramework::ny_Parser::toInt(step);
        GuidePart::Init();
    });
    registerHudPanels();
    panels.Register<Controller::Match2Ctrl>(UILayers::LGame_CtrlUI, "ui/match2.ab", "Match2Panel");
    panels.Register<Controller::Match4Ctrl>(UILayers::Layer2, "ui/match4.ab", "Match4Panel");
    panels.Register<Controller::PropCtrl>(UILayers::Layer2, "ui/prop.ab", "PropPanel");
    panels.Register<Controller::PlaceBetsIconCtrl>(UILayers::Layer3, "ui/placebetsicon.ab", "PlaceBetsIconPanel");
}
