#pragma once

#include "localserver/base/world.h"

namespace localserver {

/// Robots are accounts like all others, with the lowest numbers.
constexpr std::int64_t first_robot = 101, last_robot = 130;
constexpr bool isRobot(std::int64_t uid) {
    return uid >= first_robot && uid <= last_robot;
}

/// Each brings another one into his matches, so that all are seen.
int propOfRobot(std::int64_t uid);

void makeRobots(World& world);

/// Robots take part in every season, each time with other scores.
void scoreRobots(World& world, std::int64_t season_start);

/// Robots who are about as experienced as these players, all different.
std::vector<std::int64_t> drawRobots(World& world, size_t count, const std::vector<std::int64_t>& players);

}  // namespace localserver
