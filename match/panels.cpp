/*
 * Ties controller classes to their layer, file and panel name, and gives some of them a handler
 * that takes a text argument. Registering opens nothing; the handlers do their work later, when
 * they are called with their text. GuideCtrl has to be registered before GuidePart::Init, which
 * returns at once otherwise.
 */
#include "match/panels.h"

#include "core/tools/number_parser.h"
#include "engine/files/template.h"
#include "match/guide/guide_part.h"
#include "match/play/hud_panels.h"
#include "match/play/scene_game.h"
#include "match/search/matching_ctrl.h"
#include "match/search/place_bets_icon_ctrl.h"
#include "match/search/prop_ctrl.h"
#include "match/tutorial/tutorial.h"
#include "match_view/test_n_point.h"
#include "ui/panels/panel_contents.h"
#include "ui/panels/ui_manager.h"

void registerMatchPanels() {
    using namespace HotFixProject;
    Manager::UIManager& panels = Manager::UIManager::Instance();
    panels.Register<Controller::GuideCtrl>(UILayers::LayerGuide, "ui/guide.ab", "GuidePanel");
    // A step by its number, also for who has passed it long ago, or one of the ways beside them.
    PanelContents::add(Controller::GuideCtrl::ClassName, [](const std::string& step) {
        registerTutorial();
        if (step == "map") return GuidePart::Lead(GameGuide::guide_map());
        if (step == "welcome") return GuidePart::Lead(GameGuide::guide_welcome());
        // Written straight into GuideStep, without the event and report of a changed step; Init
        // then works out from it where to begin. An empty text leaves the player's own progress as
        // it is.
        if (!step.empty()) GuidePart::GuideStep = nyFramework::ny_Parser::toInt(step);
        GuidePart::Init();
    });
    engine::registerPart("test_nPoint", [](const engine::Attributes&) { return std::make_unique<test_nPoint>(); });
    registerHudPanels();
    PanelContents::add(Controller::GameRoundCtrl::ClassName, [](const std::string&) {
        if (scene_game::game_round) scene_game::game_round->PlayRound();
    });
    panels.Register<Controller::Match2Ctrl>(UILayers::LGame_CtrlUI, "ui/match2.ab", "Match2Panel");
    // With a number of players: the search is over, and the pieces of the match's screen take its place.
    PanelContents::add(Controller::Match2Ctrl::ClassName, [](const std::string& players) {
        Manager::UIManager::Instance().Open<Controller::Match2Ctrl>();
        // "4" leads to ManageGameUI(4); an empty text only opens the panel.
        if (!players.empty()) ManageGameUI(nyFramework::ny_Parser::toInt(players));
    });
    panels.Register<Controller::Match4Ctrl>(UILayers::Layer2, "ui/match4.ab", "Match4Panel");
    panels.Register<Controller::PropCtrl>(UILayers::Layer2, "ui/prop.ab", "PropPanel");
    panels.Register<Controller::PlaceBetsIconCtrl>(UILayers::Layer3, "ui/placebetsicon.ab", "PlaceBetsIconPanel");
}
