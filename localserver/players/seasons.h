#pragma once

#include "localserver/base/world.h"
#include "protocol/account/season.pb.h"

namespace localserver {

/// Seasons are months. Their numbers begin again after the last row of the table of season rewards.
struct SeasonTimes {
    int id;
    std::int64_t last_start, start, next_start;  // seconds since 1970
};

SeasonTimes currentSeason(const World& world);

enum class SeasonScore { experience, coins, charm, wealth };

/// Experience counts at its highest, everything else is added up.
void bookSeason(World& world, std::int64_t uid, SeasonScore score, std::int64_t amount);

::Season::GameSeasonRcd seasonRecord(World& world, std::int64_t uid);

}  // namespace localserver
