#pragma once

#include "localserver/players/accounts.h"

namespace localserver {

constexpr std::int64_t day_seconds = 86400;

/// Days of the server, since 1970.
inline std::int64_t today(const World& world) {
    return world.seconds() / day_seconds;
}

/// How often a player did something today.
std::int64_t dailyCount(World& world, std::int64_t uid, const std::string& what);
void countToday(World& world, std::int64_t uid, const std::string& what);

}  // namespace localserver
