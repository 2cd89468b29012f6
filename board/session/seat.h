#pragma once

#include "board/rules/timings.h"
#include "protocol/match/vex_match3.pb.h"

/// Changes to a seated player's record, shown on his panel. A player who has left the match is no matter.
namespace Game::seat {

void SetTurn(std::int64_t uid, int moves);
/// A new round's moves for everybody.
void ResetTurn();
/// One more move; lost while the player has that many.
void AddTurn(std::int64_t uid, int most = moves_a_turn);
/// Prop energy, at most what the prop costs.
void SetTool(std::int64_t uid, int energy);
void AddTool(std::int64_t uid, int energy);
void SetSkill(std::int64_t uid, GameCommon::SkillsKind kind, bool can_use);
/// What a whole move has brought him. Robots may have something to say about it.
void EndMove(std::int64_t uid, int points);

}  // namespace Game::seat
