/*
 * Turns touches and button presses on the match's screen into calls to the session. The board's
 * touch area feeds the swapping of tiles, two layers let the player pick a tile for the hammer or
 * a prop, and the first seat's buttons start skills and props. The constructor binds all this
 * once, so whether something is allowed is asked at each press.
 */
#include "board/session/board_points.h"
#include "board/session/game_part.h"
#include "board/session/game_swaper.h"
#include "board/session/game_test.h"
#include "board/session/gskill_hammer.h"
#include "board/session/prop_mgr.h"
#include "board/session/seat.h"
#include "core/startup/game_manager.h"
#include "match_view/banners.h"
#include "match_view/match_screen.h"
#include "ui/touch/ny_toucher.h"
#include "ui/touch/util_button.h"

// What the player does on the match's screen.
namespace Game {

void match_screen::bindTouches() {
    ny_toucher& swipe = ny_toucher::of(board_->at("view/toucher"));
    swipe.event_down.add([this](engine::Vec2 position) {
        // The board's height on the screen is read at each touch, so the cell is right even if the
        // board has moved since the binding.
        const cell at = touched_cell({position.x, position.y}, ny_toucher::ScreenH(), board_->localPosition().y);
        if (!at.on_board()) return;
        // A touch on a cell without a tile cancels the swap begun before, so that a later move
        // does not drag the old tile.
        if (const star_ref star = GamePart::GetStar(at.x, at.y))
            game_swaper::Start(star);
        else
            game_swaper::Cancel();
        // Who plays already needs to see the whole board.
        if (GamePart::CanPlay()) effects_.ClearEffect<effect_round>();
    });
    swipe.event_move.add([](engine::Vec2 step) { game_swaper::Move({step.x, step.y}); });
    // On a test server, a tile that is let go takes the next colour.
    if (Manager::GameManager::CurServer() != "main") {
        swipe.event_pUp.add([] {
            if (const star_ref star = game_swaper::Touched()) game_test::set_kind(*star);
        });
    }

    // Both layers share bindPick and differ only in what a picked cell and a touch beside the
    // board call.
    bindPick("game_skill/skill_hammer", gSkill_hammer::on_down, gSkill_hammer::Cancel);
    bindPick("game_props/pick", gPropMgr::on_touch_down, gPropMgr::HideAll);
}

/// A layer for picking a tile. A touch beside the board puts it away.
void match_screen::bindPick(const char* path, void (*pick)(cell), void (*cancel)()) {
    engine::Node& layer = canvas_->at(path);
    // The handler holds the board and the function, not the screen itself.
    ny_toucher::of(layer.at("toucher")).event_down.add([board = board_, pick](engine::Vec2 position) {
        if (const cell at = touched_cell({position.x, position.y}, ny_toucher::ScreenH(), board->localPosition().y);
            at.on_board())
            pick(at);
    });
    for (const char* beside : {"top", "bottom"}) ny_toucher::of(layer.at(beside)).event_pUp.add(cancel);
}

void match_screen::bindButtons() {
    // Only the own seat's skills can be used; the others' show what they have left.
    const auto bind = [this](GameCommon::SkillsKind kind, std::function<void()> use) {
        engine::Node* node = seats_.front()->skillButton(kind);
        // A seat may have no button for a skill, and there is nothing to bind then.
        if (!node) return;
        // Turn and remaining uses change during the match, so both are checked when the button is
        // pressed.
        Util_Button::Register(node->need<engine::Button>(), [kind, use = std::move(use)] {
            if (GamePart::CanPlay() && GamePart::CanUseSkill(GamePart::link().Uid(), kind)) use();
        });
    };
    // The hammer is only shown here. The skill is set in the callback that Show receives.
    bind(GameCommon::SkHammer,
         [] { gSkill_hammer::Show([] { seat::SetSkill(GamePart::link().Uid(), GameCommon::SkHammer, false); }); });
    // Swapping needs no picked tile, so it is carried out at once: the skill is set, the tiles are
    // checked, and then the use is passed on.
    bind(GameCommon::SkSwap, [] {
        seat::SetSkill(GamePart::link().Uid(), GameCommon::SkSwap, false);
        GamePart_check::check_allStar();
        GamePart::UseSkill(GameCommon::SkSwap);
    });
    Util_Button::Register(seats_.front()->tool().button(), [] {
        // The own player may be unknown to the session, and which prop to show comes from his
        // data.
        const player* own = GamePart::GetPlayerInfo(GamePart::link().Uid());
        if (own && GamePart::CanUseProp(GamePart::link().Uid())) gPropMgr::Show(own->props().props_kind());
    });
    // Counting starts at 1 because the first seat is the player's own.
    for (std::size_t i = 1; i < seats_.size(); ++i)
        for (const auto kind : {GameCommon::SkHammer, GameCommon::SkSwap})
            if (engine::Node* node = seats_[i]->skillButton(kind)) node->need<engine::Button>().setOn(false);
}

}  // namespace Game
