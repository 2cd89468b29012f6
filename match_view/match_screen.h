/*
 * Declares the view through which a match is shown: calls arrive by the board_view interface and
 * are shared out among the effect pool, the turn bar and the seat panels. Calls about a player
 * carry his uid or his PlayerInfo, and seatOf leads from either to a panel. The timer calls
 * written here go straight to the turn bar, and the clearing of effects goes to the pool. The
 * canvas and the nodes below it are held through engine::Ref, while the panels belong to this
 * object alone.
 */
#pragma once

#include <memory>
#include <vector>

#include "board/session/board_view.h"
#include "core/hub/frame_hub.h"
#include "engine/scene/node.h"
#include "match_view/effect_pool.h"
#include "match_view/seat_panel.h"
#include "match_view/tile_view.h"
#include "match_view/turn_bar.h"

namespace Game {

/// The match as it is seen: board, seats, turn bar, banners and effects of one match scene.
class match_screen final : public board_view {
  public:
    match_screen(engine::Node& canvas, int seats);
    ~match_screen() override;

    void CreateStar(game_star& star) override;
    // Clears the star's link to its node and leaves its other fields as they are, so star.go has
    // to be tested before its next use.
    void RecylceStar(game_star& star) override { star.go = nullptr; }
    void ClearView() override;
    void ClearAllEffect() override { effects_.ClearAllEffect(); }

    void PlayDestroy(const game_star& star) override;
    void PlaySpecial(const taken_star& taken, float pause, float time) override;
    void PlayNewSpecial(const game_star& special, const std::vector<star_ref>& region) override;
    void PlayScore(const game_star& star, const player& to, float pause, float flight) override;
    void PlayCheer(int step) override;
    void PlayExtraMove(cell at) override;
    void PlaySwape(const shown_swap& swap) override;
    void PlayHand(cell from, cell to) override;

    void InitPlayer(const std::vector<player>& list) override;
    void UpdatePlayer() override;
    void SetTurn(const player& info) override;
    void AddTurn(const player& info) override;
    void ResetTurn() override;
    void SetTool(const player& info) override;
    void UseProp(const player& info) override;
    void SetSkill(const player& info, GameCommon::SkillsKind kind) override;
    void SetAddScore(const player& info, int points) override;
    void AddScore(const player& info, int points) override;
    void PlayEnd(const player& info, bool won) override;

    void SetRound(int round) override;
    void PlayTimer() override;
    void ResetTimer() override { bar_.ResetTimer(); }
    void StopTimer() override { bar_.Stop(); }

    void PlayGameStart(float time) override;
    void PlayRound(int round) override;
    void PlayTurn() override;
    void PlayGameOver(const player& winner) override;

    void ShowHammer(bool armed) override;
    void HideHammer() override;
    void PlayHammer(cell at, std::int64_t uid) override;
    void ShowRefresh() override;
    void HideRefresh() override;
    void PlayRefresh(std::int64_t uid) override;
    void PlayStars(const star_grid& grid, float time) override;

    void PlayProp(const prop_play& play, const player& user) override;
    void ShowPick(PropsKind kind) override;
    void HidePick() override;

    void PlaySound(int id) override;

    /// Everybody sees what the others have brought along.
    void ShowProps(float after);
    /// A player's doll; none for who does not sit here.
    game_avatar* avatarOf(std::int64_t uid) const;

    // Lends out the identity of timers_, so that the screen itself can be named as the owner of
    // delayed calls, as player_turn does with its own.
    const engine::Identity& identity() const { return timers_.identity(); }

  private:
    seat_panel* seatOf(std::int64_t uid) const;
    // Takes the uid out of the message and goes through the lookup above, so both ways of asking
    // lead to the same panel.
    seat_panel* seatOf(const player& info) const { return seatOf(info.usr_basic_info().uid()); }
    static void tellSeatsPanel();
    static int teamScore(const player& info);
    turn_bar::Turn turn() const;
    const engine::Node* skillButton(std::int64_t uid, GameCommon::SkillsKind kind) const;
    void liftSkills(bool overEmotesAndGifts);
    void paintDiagonal(int diagonal, BlockKind colour);
    void bindTouches();
    // Both callbacks are plain function pointers: a lambda passed here must capture nothing and
    // has to reach its target through statics or singletons.
    void bindPick(const char* path, void (*pick)(cell), void (*cancel)());
    void bindButtons();

    // Members are destroyed in reverse order, so timers_ goes last, after the seats, the bar, the
    // effects and the nodes. Moving it changes what a pending call may still find.
    nyFramework::Timers timers_;
    engine::Ref<engine::Node> canvas_, hud_, board_, stars_, waiting_;
    game_effect effects_;
    turn_bar bar_;
    // Each panel has its own allocation, so a seat_panel pointer stays good when the vector grows.
    std::vector<std::unique_ptr<seat_panel>> seats_;
};

}  // namespace Game
