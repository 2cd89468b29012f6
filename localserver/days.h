#pragma once

#include "localserver/accounts.h"

namespace localserver {

constexpr int64_t day_seconds = 86400;

// Days of the server, since 1970.
inline int64_t today(const World& world) {
    return world.seconds() / day_seconds;
}

// How often a player did something today.
int64_t dailyCount(World& world, int64_t uid, const std::string& what);
void countToday(World& world, int64_t uid, const std::string& what);

}  // namespace localserver
