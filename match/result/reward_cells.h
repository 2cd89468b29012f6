#pragma once

#include "engine/scene/node.h"
#include "protocol/match/vex_match3.pb.h"

/// One cell on the result's screen for everything that the match has brought or cost the player.
void showRewards(engine::Node& screen, const VexMatch3::GameOverReward& own, bool won);
/// A badge on those that are higher because he has won so often in a row.
void showStreak(engine::Node& screen);
