#pragma once

#include "protocol/match/vex_match3.pb.h"

/// Puts what a match has brought into the player's hands, as the server has done already.
void takeRewards(const VexMatch3::GameOverReward& own);
