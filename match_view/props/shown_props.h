#pragma once

#include "match_view/props/eprop.h"
#include "protocol/match/vex_match3.pb.h"

namespace Game {

/// The picture for a play, from the pool.
eProp& createProp(game_effect& pool, const prop_play& play);
/// Makes ready what a player's prop will show, so that no frame waits for it: its objects now, and its pictures as soon
/// as it is charged.
void prepareProp(game_effect& pool, const VexMatch3::PlayerInfo& owner);

}  // namespace Game
