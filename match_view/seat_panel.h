#pragma once

#include <cstdint>
#include <vector>

#include "core/hub/frame_hub.h"
#include "economy/avatar/game_avatar.h"
#include "engine/elements/controls.h"
#include "engine/elements/image.h"
#include "engine/elements/text.h"
#include "engine/scene/node.h"
#include "match_view/player_tool.h"
#include "match_view/player_turn.h"
#include "match_view/user_tack.h"
#include "protocol/match/vex_match3.pb.h"
#include "ui/look/head_panel.h"
#include "ui/look/ny_number.h"

namespace Game {

/// One player on the match's screen: his doll, his name, his team's score, his moves and his skills.
class seat_panel {
  public:
    using player = VexMatch3::PlayerInfo;

    /// `seat` counts from 1; players of a team share a score.
    seat_panel(engine::Node& hud, int seat, int seats);
    ~seat_panel();
    seat_panel(const seat_panel&) = delete;
    seat_panel& operator=(const seat_panel&) = delete;

    void bind(const player& info);
    std::int64_t uid() const { return uid_; }

    void showScore(int score);
    void showAdded(int points, bool pop);
    /// Counts the team's score up from before the points to after them.
    void countUp(int teamScore, int points);
    void showTurns(int moves) { turns_.set_turn(moves); }
    void resetTurns() { turns_.reset_turn_ani(seat_ - 1); }
    void addTurn(int moves);
    void highlight(bool onTurn);
    void showSkills(const player& info);
    /// Skills and prop are of no use any more.
    void rest();
    player_tool& tool() { return tool_; }
    /// His row of dots.
    engine::Node& turns() const { return turns_.row(); }
    /// The light over him gets the winner's crown.
    void showWin();
    void playEnd(bool won);

    /// None until somebody sits here.
    game_avatar* avatar() const { return avatar_.get(); }
    /// None when the seat has no such button.
    engine::Node* skillButton(int kind) const;

    const engine::Identity& identity() const { return timers_.identity(); }

  private:
    void showAvatar();
    void hideLockedSkills();

    nyFramework::Timers timers_;
    int seat_;
    std::int64_t uid_ = 0;
    engine::Ref<engine::Node> plate_, tools_, glow_, stand_;
    HeadPanel head_;
    engine::Ref<engine::Text> score_;
    engine::Ref<nyFramework::ny_number> added_;
    std::vector<engine::Ref<engine::Node>> highlights_;
    /// None until somebody sits here.
    engine::Ref<game_avatar> avatar_;
    player_tool tool_;
    player_turn turns_;
    UserTack talk_;
};

}  // namespace Game
