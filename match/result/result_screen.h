#pragma once

#include <functional>

#include "protocol/match/vex_match3.pb.h"

/// Shows who has won, with everybody's points, and gives the player what he gets for it. `leave` runs when he is done
/// with it; he may want to play again.
void showResult(VexMatch3::GameOverRsp result, std::function<void(bool again)> leave);
