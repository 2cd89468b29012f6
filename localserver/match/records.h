/*
 * Declares the conversions between board cells, boards or cascade steps and the records that
 * clients are sent.
 */
#pragma once

#include "board/rules/step.h"
#include "protocol/match/vex_match3.pb.h"

namespace localserver {

Game::cell cellOf(const VexMatch3::BlockInfo& block);
VexMatch3::BlockInfo blockOf(Game::cell cell);

VexMatch3::BlockTable tableOf(const Game::board& board);
VexMatch3::BlockMatchResult resultOf(const Game::step& step);

}  // namespace localserver
