#pragma once

#include "localserver/base/world.h"

namespace localserver {

/// Voice rooms that are always there, so that nobody finds the lobby empty.
void openRobotRooms(World& world);

}  // namespace localserver
