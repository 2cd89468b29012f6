#pragma once

#include "localserver/base/world.h"

namespace localserver {

bool follows(World& world, std::int64_t uid, std::int64_t other);
void follow(World& world, std::int64_t uid, std::int64_t other);
void unfollow(World& world, std::int64_t uid, std::int64_t other);
Common::FollowRelation relationOf(World& world, std::int64_t uid, std::int64_t other);
/// Whom the player follows, the first one first.
std::int64_t countFollowed(World& world, std::int64_t uid);
std::vector<std::int64_t> followedBy(World& world, std::int64_t uid, Part part);

/// Who played against whom lately.
void rememberOpponents(World& world, const std::vector<std::int64_t>& players);
std::vector<std::int64_t> opponentsOf(World& world, std::int64_t uid);  // the latest last

}  // namespace localserver
