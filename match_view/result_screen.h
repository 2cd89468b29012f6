#pragma once

#include <cstdint>
#include <functional>

#include "protocol/match/vex_match3.pb.h"

/// Shows who has won, with everybody's points. `leave` runs when the player is done with it.
void showResult(const VexMatch3::GameOverRsp& result, std::int64_t ownUid, std::function<void()> leave);
