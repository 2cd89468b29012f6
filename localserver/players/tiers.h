#pragma once

#include "localserver/base/world.h"

namespace localserver {

/// The row of the highest tier that this experience reaches.
const Tables::Json& tierOf(const World& world, int exp);

}  // namespace localserver
