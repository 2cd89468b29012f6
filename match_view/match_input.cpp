#include "board/session/board_points.h"
#include "board/session/game_part.h"
#include "board/session/game_swaper.h"
#include "board/session/gskill_hammer.h"
#include "board/session/seat.h"
#include "match_view/banners.h"
#include "match_view/match_screen.h"
#include "ui/touch/util_button.h"

// What the player does on the match's screen.
namespace Game {
void match_screen::bindTouches() {
    ny_toucher& swipe = ny_toucher::of(board_->at("view/toucher"));
    swipe.event_down.add([this](engine::Vec2 position) {
        const cell at = touched_cell({position.x, position.y}, ny_toucher::ScreenH(), board_->localPosition().y);
        if (!at.on_board()) return;
        if (const star_ref star = GamePart::GetStar(at.x, at.y))
            game_swaper::Start(star);
        else
            game_swaper::Cancel();
        // Who plays already needs to see the whole board.
        if (GamePart::CanPlay()) effects_.ClearEffect<effect_round>();
    });
    swipe.event_move.add([](engine::Vec2 step) { game_swaper::Move({step.x, step.y}); });

    ny_toucher& pick = ny_toucher::of(canvas_->at("game_skill/skill_hammer/toucher"));
    pick.event_down.add([board = board_](engine::Vec2 position) {
        if (const cell at = touched_cell({position.x, position.y}, ny_toucher::ScreenH(), board->localPosition().y);
            at.on_board())
            gSkill_hammer::on_down(at);
    });
    // A touch beside the board puts the hammer away.
    for (const char* beside : {"top", "bottom"})
        ny_toucher::of(canvas_->at(std::string("game_skill/skill_hammer/") + beside)).event_pUp.add([] {
            gSkill_hammer::Cancel();
        });
}

void match_screen::bindButtons() {
    // Only the own seat's skills can be used; the others' show what they have left.
    const auto bind = [this](GameCommon::SkillsKind kind, std::function<void()> use) {
        engine::Node* node = seats_.front()->skillButton(kind);
        if (!node) return;
        Util_Button::Register(node->need<engine::Button>(), [kind, use = std::move(use)] {
            if (GamePart::CanPlay() && GamePart::CanUseSkill(GamePart::link().Uid(), kind)) use();
        });
    };
    bind(GameCommon::SkHammer,
         [] { gSkill_hammer::Show([] { seat::SetSkill(GamePart::link().Uid(), GameCommon::SkHammer, false); }); });
    bind(GameCommon::SkSwap, [] {
        seat::SetSkill(GamePart::link().Uid(), GameCommon::SkSwap, false);
        GamePart_check::check_allStar();
        GamePart::UseSkill(GameCommon::SkSwap);
    });
    for (std::size_t i = 1; i < seats_.size(); ++i)
        for (const auto kind : {GameCommon::SkHammer, GameCommon::SkSwap})
            if (engine::Node* node = seats_[i]->skillButton(kind)) node->need<engine::Button>().setOn(false);
}

}  // namespace Game
