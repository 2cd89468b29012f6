/*
 * Turns a loaded match scene into a running match. init calls wire, which finds the Canvas, builds
 * the match screen and binds the panels to their nodes. It then adds the hints' manners, the
 * matching panel and the spinner, and enters the room last, when everything that shows the match
 * is in place. What is built here is tied to the scene's nodes through their callbacks, so that it
 * goes with the scene.
 */
#include "match/play/scene_game.h"

#include <memory>
#include <stdexcept>

#include "board/session/game_part.h"
#include "core/content/text_manage.h"
#include "core/hub/frame_hub.h"
#include "core/resources/audio_manager.h"
#include "core/tools/loger.h"
#include "engine/elements/image.h"
#include "engine/host/window.h"
#include "engine/scene/world.h"
#include "match/guide/guide_part.h"
#include "match/play/confirm_panel.h"
#include "match/play/social_bar.h"
#include "match/search/match_panel.h"
#include "match/search/match_part.h"
#include "match_view/match_background.h"
#include "match_view/match_screen.h"
#include "ui/panels/dialog.h"
#include "ui/panels/loading_ctrl.h"
#include "ui/panels/settings_panel.h"
#include "ui/panels/ui_manager.h"
#include "ui/touch/util_button.h"

namespace {

constexpr int RoundsOfAMatch = 4;

/// The match has a spinner of its own: the lobby's went with its scene.
void bindLoading(engine::Node& canvas) {
    // The destroy callback holds a copy of this pointer and so keeps the controller alive until
    // the canvas goes.
    const auto panel = std::make_shared<HotFixProject::Controller::LoadingCtrl>();
    // Those who were just found are the better picture.
    panel->isOpen = !MatchPart::ins().isMatch;
    panel->OnLoadDown(canvas.at("LoadingPanel"));
    canvas.onDestroy([panel] { panel->Destroy(); });
}

void bindLeaving(engine::Node& canvas) {
    // The leave button's callback keeps the dialog alive, as nothing else here holds it.
    const auto dialog = std::make_shared<ConfirmPanel>(canvas.at("ConfirmPanel"));
    dialog->SetButton(GamePart::GameLeft);
    Util_Button::Register(canvas.at("gameUI/topUI/btn_Left").need<engine::Button>(), [dialog] { dialog->Open(); });
}

void bindSettings(engine::Node& canvas) {
    const engine::Ref<engine::Node> root = canvas.at("SettingsPanel");
    const auto panel = std::make_shared<SettingsPanel>(*root, false);
    Util_Button::Register(canvas.at("gameUI/topUI/btn_Setting").need<engine::Button>(), [root, panel] {
        panel->LouadUI(false);
        root->setActive(true);
    });
}

void bindRound(engine::Node& view) {
    // The static pointer would outlive the scene, so it is cleared with the view. Callers must
    // expect null beside a match.
    scene_game::game_round = std::make_shared<HotFixProject::Controller::GameRoundCtrl>();
    scene_game::game_round->OnLoadDown(view);
    view.onDestroy([] { scene_game::game_round = nullptr; });
}

void addGuide(engine::Node& view) {
    GuidePart::Ctrl = std::make_shared<HotFixProject::Controller::GuideCtrl>();
    GuidePart::Ctrl->isOpen = false;
    GuidePart::Ctrl->OnLoadDown(view);
    view.onDestroy(GuidePart::Leave);
}

// True when both dolls have a dressed avatar and both cards a picture. A doll whose avatar hasn't
// been added yet has no children, so front may be asked only after that test.
bool furnished(const engine::Node& seats) {
    const auto dressed = [&](const char* doll) {
        const auto& avatar = seats.at(doll).children();
        return !avatar.empty() && avatar.front()->need<Game::game_avatar>().isDressed();
    };
    const auto painted = [&](const char* card) { return seats.at(card).need<engine::Image>().sprite() != nullptr; };
    return dressed("Avatar/01") && dressed("Avatar/02") && painted("Player1/skill/icon/bg") &&
           painted("Player2/skill/icon/bg");
}

/// A hint is pale, and waits while the player reads something or chooses a tile.
void keepHintsModest(engine::Node& canvas) {
    constexpr float HintAlpha = .5f;
    GuidePart::Ctrl->SetAlpha(HintAlpha);
    const engine::Ref<engine::Node> board = canvas.at("game"), hammer = canvas.at("game_skill/skill_hammer"),
                                    pick = canvas.at("game_props/pick");
    // The board is tested first: once the scene is gone it is empty, and the other nodes must not
    // be touched.
    GuidePart::Ctrl->HideWhile([=] { return board && (hammer->shown() || pick->shown() || Dialog::covers(*board)); });
}

}  // namespace

// Throws when there is no Canvas. The guide's controller is made in here, so keepHintsModest can
// be called only afterwards.
engine::Node& scene_game::wire(int pCount, int rounds) {
    Manager::AudioManager::StopMusic();
    HotFixProject::Manager::UIManager::Instance().Init();
    engine::Node* canvas = engine::World::instance().findByName("Canvas");
    if (!canvas) throw std::runtime_error("the match scene has no canvas");
    canvas->at("loading").setActive(false);
    TextManaage::SetPanelTextInfo(*canvas);

    GamePart::tRound = rounds;
    auto screen = std::make_shared<Game::match_screen>(*canvas, pCount);
    showMatchBackground(canvas->at("gameUI/top/game_bg").need<engine::Image>());
    GamePart::VIEW = screen;
    // The screen lives as long as its scene.
    canvas->onDestroy([screen]() mutable { screen.reset(); });
    bindSocialBar(*canvas);
    bindRound(canvas->at("game_round"));
    addGuide(canvas->at("game_guide"));
    bindLeaving(*canvas);
    bindSettings(*canvas);
    return *canvas;
}

void scene_game::comeFurnished(engine::Node& canvas) {
    // The earlier picture stays until this returns true; a scene that has gone ends the wait as
    // well.
    engine::keepPicture([seats = engine::Ref(canvas.at("gameUI/top"))] { return !seats || furnished(*seats); });
}

void scene_game::init(int pCount) {
    Loger::Debug("======================= init scene_game ================");
    engine::Node& canvas = wire(pCount, RoundsOfAMatch);
    keepHintsModest(canvas);
    // Show comes before the test of shown() below, which helps decide whether to wait for the
    // pictures.
    MatchPanel::Show(canvas.at("MatchPanel"));
    // Among friends nothing covers the scene while it is furnished.
    if (pCount == 2 && MatchPart::ins().isMatch && !canvas.at("MatchPanel").shown()) comeFurnished(canvas);
    bindLoading(canvas);
    GamePart::EnterRoom();
}
