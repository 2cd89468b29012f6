#pragma once

#include "board/rules/game_star.h"
#include "protocol/match/vex_match3.pb.h"

namespace Game {

/// Changes single tiles through a test server. Without a value they become the next of their kind.
struct game_test {
    static void set_kind(const game_star& star, BlockKind kind = BkUnknown);
    static void set_special(const game_star& star, BlockFunct fun = BfUnknown);
    static void set_specila_rsp(const VexMatch3::TestSoecialRsp& reply);
};

}  // namespace Game
