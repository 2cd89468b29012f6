#pragma once

#include "localserver/world.h"

namespace localserver {

void follow(World& world, int64_t uid, int64_t other);
void unfollow(World& world, int64_t uid, int64_t other);
Common::FollowRelation relationOf(World& world, int64_t uid, int64_t other);
// Whom the player follows, the first one first.
std::vector<int64_t> followedBy(World& world, int64_t uid);

// Who played against whom lately.
void rememberOpponents(World& world, const std::vector<int64_t>& players);
std::vector<int64_t> opponentsOf(World& world, int64_t uid);  // the latest last

}  // namespace localserver
