#pragma once

#include "localserver/game/matches.h"

namespace localserver {

/// Takes a player's stake for a coin match; false when he cannot pay it.
bool takeStake(World& world, std::int64_t uid, int bet);
/// Gives back what was staked on matches that ended with the server.
void returnStakes(World& world);

/// Books what a match brings everybody and writes it into the result.
void rewardMatch(World& world, const MatchKind& kind, VexMatch3::GameOverRsp& result);

/// A present from one player to another: takes its price and counts for both.
RetCode payGift(World& world, std::int64_t from, std::int64_t to, std::int64_t gift, std::uint64_t amount);

/// The prize of a coin match with this bet; 0 for a bet that nobody offers.
int prizeOf(const World& world, int bet);

}  // namespace localserver
