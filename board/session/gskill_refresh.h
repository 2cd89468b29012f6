#pragma once

#include "protocol/match/vex_match3.pb.h"

namespace Game {

/// The refresh, and the server's answer to a board without a move: the tiles change places.
class gSkill_refresh {
  public:
    static void Run(const VexMatch3::UseSkillRsp& reply);
    static void PlayServer(const VexMatch3::BlockTable& table);
    static void Clear();

  private:
    static constexpr const char* ins = "gSkill_refresh";

    static void refresh_error(std::string_view text);
};

}  // namespace Game
