#pragma once

#include <vector>

#include "board/rules/props/prop_play.h"
#include "board/rules/shuffle.h"
#include "board/rules/step.h"
#include "core/content/content_ids.h"
#include "protocol/match/vex_match3.pb.h"

namespace Game {

constexpr int skill_sound = 10_sound;

/// A swap by the local player's hand: the touched tile goes from cell to cell, the other one the opposite way.
struct shown_swap {
    star_ref touched, second;
    cell from, to;
    float time;
    bool refused;  // both come back within that time
    bool merges;   // two specials: the second one waits for the touched one to come onto it
};

/// What a running match asks of the screen. Everything here only shows: the session has its own clock and passes the
/// durations in, and it never waits for a picture. As it stands this is the silent view, which shows nothing.
//
/// A player's record holds the new values already. It may be gone after the call: keep the uid, not the record.
class board_view {
  public:
    using player = VexMatch3::PlayerInfo;

    virtual ~board_view() = default;

    /// Tiles. The first gives the tile a new picture (`go`) in place of the old one, out of sight until it is moved.
    virtual void CreateStar(game_star& /*star*/) {}
    virtual void RecylceStar(game_star& star) { star.go = nullptr; }
    virtual void ClearView() {}
    virtual void ClearAllEffect() {}

    /// A step.
    virtual void PlayDestroy(const game_star& /*star*/) {}
    /// What a special does as it goes: after `pause`, and over `time` seconds after the call.
    virtual void PlaySpecial(const taken_star& /*star*/, float /*pause*/, float /*time*/) {}
    /// The region's tiles slide into their special; the view takes their pictures over (`go`).
    virtual void PlayNewSpecial(const game_star& /*special*/, const std::vector<star_ref>& /*region*/) {}
    /// From the tile to the player's prop button.
    virtual void PlayScore(const game_star& /*star*/, const player& /*to*/, float /*pause*/, float /*flight*/) {}
    virtual void PlayCheer(int /*step*/) {}
    virtual void PlayExtraMove(cell /*at*/) {}

    virtual void PlaySwape(const shown_swap&) {}
    /// Another player's hand, from cell to cell.
    virtual void PlayHand(cell /*from*/, cell /*to*/) {}

    /// The players' panels.
    virtual void InitPlayer(const std::vector<player>& /*in seat order*/) {}
    /// Another player is on turn.
    virtual void UpdatePlayer() {}
    virtual void SetTurn(const player&) {}
    /// One more move, won by a special.
    virtual void AddTurn(const player&) {}
    /// A new round's moves for everybody.
    virtual void ResetTurn() {}
    virtual void SetTool(const player&) {}
    /// His prop has been used and begins to charge anew.
    virtual void UseProp(const player&) {}
    /// The skill was used, or may be used again.
    virtual void SetSkill(const player&, GameCommon::SkillsKind) {}
    /// The "+n" beside the score.
    virtual void SetAddScore(const player&, int /*points*/) {}
    /// The points of a whole move, which the record holds already.
    virtual void AddScore(const player&, int /*points*/) {}
    virtual void PlayEnd(const player&, bool /*won*/) {}

    /// The turn.
    virtual void SetRound(int /*round*/) {}
    /// The bar of `game_timer`: shown and running, emptied, or stopped where it is.
    virtual void PlayTimer() {}
    virtual void ResetTimer() {}
    virtual void StopTimer() {}

    /// Banners.
    virtual void PlayGameStart(float /*time*/) {}
    virtual void PlayRound(int /*round*/) {}
    virtual void PlayTurn() {}
    virtual void PlayGameOver(const player& /*winner*/) {}

    /// Skills. An armed hammer layer passes its touches on to gSkill_hammer::on_down.
    virtual void ShowHammer(bool /*armed*/) {}
    virtual void HideHammer() {}
    virtual void PlayHammer(cell /*at*/, std::int64_t /*uid*/) {}
    virtual void ShowRefresh() {}
    virtual void HideRefresh() {}
    virtual void PlayRefresh(std::int64_t /*uid*/) {}
    /// Every tile flies from the cell that it knows to its new one.
    virtual void PlayStars(const star_grid& /*grid*/, float /*time*/) {}

    /// Props. The board holds the play's changes already, but its tiles keep their old look until gPropMgr::Reveal.
    virtual void PlayProp(const prop_play& /*play*/, const player& /*user*/) {}
    /// The layer for picking a tile passes its touches on to gPropMgr::on_touch_down, those beside the board to
    /// HideAll.
    virtual void ShowPick(PropsKind /*kind*/) {}
    virtual void HidePick() {}

    virtual void PlaySound(int /*id*/) {}
};

}  // namespace Game
