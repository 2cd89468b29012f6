#pragma once

#include <optional>

#include "board/records/block_info.h"
#include "board/rules/props/prop_play.h"

namespace Game {

/// What a use has done to the board, as the server resolved it.
struct prop_result {
    VexMatch3::PlayerInfo player;  // who has used it
    result_list steps = {};
    /// The punk boy's second stage.
    std::optional<cell> special = {};
    result_list special_steps = {};
};

/// Names what the play does, on the board as it was before; the result is written into it afterwards.
VexMatch3::UsePropsRsp reply_of(const prop_play& play, const board& board);
void write(VexMatch3::UsePropsRsp& reply, const prop_result& result);

/// None when it cannot be read.
std::optional<prop_result> result_of(const VexMatch3::UsePropsRsp& reply);
/// On the board as it was before. None when something lies off the board or the prop lacks what it needs.
std::optional<prop_play> play_of(const VexMatch3::UsePropsRsp& reply, const prop_result& result, const board& board);

}  // namespace Game
