#pragma once

#include "match_view/props/eprop.h"

namespace Game {

/// The picture for a play, from the pool.
eProp& createProp(game_effect& pool, const prop_play& play);
/// Makes a prop's pictures now, so that its first use need not wait for them.
void prepareProp(game_effect& pool, int kind);

}  // namespace Game
