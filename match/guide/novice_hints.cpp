/*
 * Turns a hint into something to see on the guide overlay. showHint picks by type: a move is
 * played as a drag between its two cells, a tool or prop is shown by pointing at its button in the
 * scene. Both ways ask mayShow first, so a hint that comes too late is dropped.
 */
#include "match/guide/novice_hints.h"

#include <string>

#include "board/session/game_part.h"
#include "core/tools/loger.h"
#include "engine/elements/controls.h"
#include "engine/scene/world.h"
#include "match/guide/guide_part.h"
#include "ui/touch/util_button.h"

namespace {

constexpr const char* PropButton = "gameUI/top/Player1/skill/btn_use";
constexpr const char* HammerButton = "gameUI/bottom/Tools/tools_01/1";
constexpr const char* RefreshButton = "gameUI/bottom/Tools/tools_01/2";

// Ctrl is null until the overlay has opened and again after GuidePart::Leave, so it is tested
// before anything is called on it.
bool mayShow() {
    return GuidePart::Ctrl && GuidePart::CanPlay();
}

/// A touch on the button closes the hint and presses it.
void pointAt(const char* path) {
    if (!mayShow()) return;
    const engine::Node* canvas = engine::World::instance().findByName("Canvas");
    engine::Node* button = canvas ? canvas->find(path) : nullptr;
    if (!button) return;
    GuidePart::Ctrl->Open();
    GuidePart::Ctrl->CheckClick(
        *button,
        [button = engine::Ref(button->need<engine::Button>())] {
            // Closing comes before the press, so that it can't undo what the press may open on the
            // overlay.
            GuidePart::Ctrl->Close();
            // The button may have gone with its scene while the hint was waiting for the touch.
            if (button) Util_Button::onClick(*button);
        },
        false);
}

void drag(const Game::tips_move& move) {
    if (!mayShow()) return;
    constexpr float LoopSeconds = 2;
    using HotFixProject::Controller::GuideCtrl;
    GuidePart::Ctrl->SetToucher(false);
    GuidePart::Ctrl->PlayDrag(GuideCtrl::placeOf(move.star_1), GuideCtrl::placeOf(move.star_2), LoopSeconds);
}

std::string text(Game::cell at) {
    return std::to_string(at.x) + "," + std::to_string(at.y);
}

}  // namespace

void showHint(const Game::hint& hint) {
    switch (hint.type) {
        case Game::hint_type::move:
            Loger::Debug("移动提示：" + text(hint.move.star_1) + " >> " + text(hint.move.star_2));
            return drag(hint.move);
        case Game::hint_type::sk_hammer:
            Loger::Debug("锤子提示: " + text(hint.hammer.star));
            return pointAt(HammerButton);
        case Game::hint_type::sk_refresh:
            Loger::Debug("刷新提示:");
            return pointAt(RefreshButton);
        case Game::hint_type::prop:
            Loger::Debug("道具提示：");
            return pointAt(PropButton);
        case Game::hint_type::none:
            return;
    }
}
