#pragma once

#include <functional>

#include "board/rules/game_star.h"
#include "protocol/match/vex_match3.pb.h"

namespace Game {

/// The hammer: takes one tile off the board.
class gSkill_hammer {
  public:
    /// With an action the player may pick a tile, once; the action runs when he has.
    static void Show(std::function<void()> use = {});
    static void Hide();
    static void Cancel() { Hide(); }
    static void on_down(cell c);
    static void server_logic(const VexMatch3::UseSkillRsp& reply);
    static void Clear();

  private:
    static constexpr const char* ins = "gSkill_hammer";

    static void client_logic(cell c);
    static void check_server(const VexMatch3::BlockChangeRsp& change);
    static void strike(cell c, std::int64_t uid, std::function<void()> hit);

    static inline std::function<void()> event_use;
};

}  // namespace Game
