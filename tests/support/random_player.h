#pragma once

#include <random>

#include "board/rules/hint.h"
#include "board/rules/moves.h"
#include "board/session/game_part.h"
#include "board/session/game_swaper.h"
#include "board/session/gskill_hammer.h"
#include "board/session/prop_mgr.h"
#include "board/session/seat.h"

/// Plays this client's turns as people do: a look, a thought, then the best move or any, sometimes a skill or a swap
/// that makes no match.
class RandomPlayer {
  public:
    explicit RandomPlayer(unsigned seed) : chance_(seed) {}

    /// One look at the board, which something may cover; now and then he does something. `now` in seconds.
    void look(double now, bool covered = false) {
        constexpr double reaction = .2;
        if (covered || !GamePart::CanPlay()) looksAgain_ = std::max(looksAgain_, now + reaction);
        if (now < looksAgain_) return;
        const double longest = chance_() % 8 ? 2.7 : 30;  // now and then his turn runs out
        looksAgain_ = now + std::uniform_real_distribution(reaction, longest)(chance_);
        const std::vector<Game::swap_move> moves = Game::possible_moves(GamePart::board);
        if (moves.empty()) return;
        constexpr unsigned wishes = 20;
        const auto wish = chance_() % wishes;
        const std::int64_t uid = GamePart::link().Uid();
        if (chance_() % 2 && GamePart::CanUseProp(uid)) {
            useProp(GamePart::GetPlayerInfo(uid)->props().props_kind());
        } else if (wish == 0 && GamePart::CanUseSkill(uid, GameCommon::SkHammer)) {
            Game::gSkill_hammer::Show([uid] { Game::seat::SetSkill(uid, GameCommon::SkHammer, false); });
            Game::gSkill_hammer::on_down(anyCell());
        } else if (wish == 1 && GamePart::CanUseSkill(uid, GameCommon::SkSwap)) {
            GamePart::UseSkill(GameCommon::SkSwap);
            Game::seat::SetSkill(uid, GameCommon::SkSwap, false);
        } else if (const Game::cell from = anyCell(); wish < 5) {
            swipe({from, from + Game::cell{1, 0}});
        } else if (wish < 12) {
            const Game::hint best = Game::find_hint(Game::take_snapshot(GamePart::board));
            swipe({best.move.star_1, best.move.star_2});
        } else {
            swipe(moves[chance_() % moves.size()]);
        }
    }

  private:
    Game::cell anyCell() { return Game::cell::at(static_cast<int>(chance_() % Game::cell_count)); }

    /// At once or on a tile; now and then he thinks better of it first.
    void useProp(GameCommon::PropsKind kind) {
        Game::gPropMgr::Show(kind);
        if (chance_() % 4 == 0) Game::gPropMgr::HideAll();
        Game::gPropMgr::on_touch_down(anyCell());
    }

    static void swipe(const Game::swap_move& move) {
        constexpr float far = 21;  // enough to be a swipe
        Game::game_swaper::Start(GamePart::GetStar(move.from.x, move.from.y));
        Game::game_swaper::Move(
            {far * static_cast<float>(move.to.x - move.from.x), far * static_cast<float>(move.to.y - move.from.y)});
    }

    std::mt19937 chance_;
    double looksAgain_ = 0;
};
