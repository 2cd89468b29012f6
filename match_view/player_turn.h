#pragma once

#include <vector>

#include "core/hub/frame_hub.h"
#include "engine/scene/node.h"

namespace Game {

/// One dot for each move that a player has left in his turn. There are two at least; more come and go.
class player_turn {
  public:
    explicit player_turn(engine::Node& row);
    player_turn(const player_turn&) = delete;
    player_turn& operator=(const player_turn&) = delete;

    void set_turn(int moves);
    /// The moves of a new round light up one by one, and seat after seat, counted from 0.
    void reset_turn_ani(int seat);
    /// He has won one more, and has so many now.
    void add_turn_ani(int moves);
    engine::Node& row() const { return *go_turn; }

    const engine::Identity& identity() const { return timers_.identity(); }

  private:
    void add_dot();
    void point_move();
    void reset_ani();
    void flash(std::size_t dot, float after, float seconds);

    nyFramework::Timers timers_;
    engine::Ref<engine::Node> go_turn;
    std::vector<engine::Ref<engine::Node>> turn_list;
};

}  // namespace Game
