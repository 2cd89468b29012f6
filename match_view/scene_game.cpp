/*
 * Sets up a match in the active scene: stops the music, hides what is not in use, builds the match
 * screen, hangs up the dolls and wires the leave and settings buttons. Entering the room comes
 * last, when GamePart already has its view and its number of rounds. The button handlers hold on
 * to the dialogs and the settings panel they need, as the functions that bind them return at once.
 */
#include "match_view/scene_game.h"

#include <memory>

#include "board/session/game_part.h"
#include "core/audio_manager.h"
#include "core/loger.h"
#include "core/resource_manager.h"
#include "core/text_manage.h"
#include "engine/skeleton.h"
#include "engine/world.h"
#include "match_view/match_screen.h"
#include "ui/settings_panel.h"
#include "ui/util_button.h"

namespace {

constexpr int RoundsOfAMatch = 4;

/// Parts of the scene whose rooms the client does not have yet: hidden, so that nothing on the screen is dead.
constexpr const char* notYet[] = {"ExpressionPenel", "playerbtn", "game_gift"};

void showDolls(engine::Node& canvas, int seats) {
    for (int seat = 1; seat <= seats; ++seat) {
        // Odd seats get the girl, even ones the boy: seats 1 to 4 show girl, boy, girl, boy.
        const std::string body = seat % 2 ? "girl" : "boy";
        // The doll arrives through a callback, and its holder may be gone by then; the check
        // inside destroys a doll that has nowhere to hang.
        const engine::Ref<engine::Node> holder = canvas.find("gameUI/top/Avatar/0" + std::to_string(seat));
        if (!holder) continue;
        Manager::ResourceManager::LoadUI("prefabs/avatar/" + body, "avatar_" + body,
                                         [holder](engine::Ref<engine::Node> doll) {
                                             if (!holder) return doll->destroy();
                                             doll->setParent(holder.get());
                                             doll->setLocalPosition({});
                                         });
    }
}

void bindLeaving(engine::Node& canvas) {
    const engine::Ref<engine::Node> dialog = canvas.at("ConfirmPanel");
    TextManaage::SetPanelTextInfo(*dialog);
    Util_Button::Register(canvas.at("gameUI/topUI/btn_Left").need<engine::Button>(),
                          [dialog] { dialog->setActive(true); });
    Util_Button::Register(dialog->at("btn_cancel").need<engine::Button>(), [dialog] { dialog->setActive(false); });
    // onLeave is looked up at the press, so it may be set after init; left empty, the match is
    // still left through GameLeft, which runs first.
    Util_Button::Register(dialog->at("btn_yes").need<engine::Button>(), [dialog] {
        dialog->setActive(false);
        GamePart::GameLeft();
        if (scene_game::onLeave) scene_game::onLeave();
    });
}

void bindSettings(engine::Node& canvas) {
    const engine::Ref<engine::Node> root = canvas.at("SettingsPanel");
    // The handler below shares the panel, which would otherwise end with this function.
    const auto panel = std::make_shared<SettingsPanel>(*root, false);
    Util_Button::Register(canvas.at("gameUI/topUI/btn_Setting").need<engine::Button>(), [root, panel] {
        panel->LouadUI(false);
        root->setActive(true);
    });
}

}  // namespace

void scene_game::init(int pCount) {
    Loger::Debug("======================= init scene_game ================");
    Manager::AudioManager::StopMusic();
    engine::Node* canvas = engine::World::instance().findByName("Canvas");
    if (!canvas) throw std::runtime_error("the match scene has no canvas");
    canvas->at("loading").setActive(false);
    for (const char* part : notYet)
        if (engine::Node* node = canvas->find(part)) node->setActive(false);

    GamePart::tRound = RoundsOfAMatch;
    auto screen = std::make_shared<Game::match_screen>(*canvas, pCount);
    GamePart::VIEW = screen;
    // The screen lives as long as its scene.
    canvas->onDestroy([screen]() mutable { screen.reset(); });
    showDolls(*canvas, pCount);
    bindLeaving(*canvas);
    bindSettings(*canvas);
    GamePart::EnterRoom();
}
