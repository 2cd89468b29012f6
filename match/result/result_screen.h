#pragma once

#include <functional>

#include "protocol/match/vex_match3.pb.h"

/// Shows who has won, with everybody's points and what the player gets for it. `leave` runs when he is done with it.
void showResult(VexMatch3::GameOverRsp result, std::function<void()> leave);
