#pragma once

#include "protocol/match/vex_match3.pb.h"

/// What the tutorial's match ends with: the player has won, and gets what the tables promise.
VexMatch3::GameOverRsp tutorialResult(const VexMatch3::PlayerInfo& own, const VexMatch3::PlayerInfo& rival);
