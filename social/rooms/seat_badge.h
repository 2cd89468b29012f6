#pragma once

#include <cstdint>

#include "engine/scene/node.h"

/// Shows the number of a player's seat in the voice room on the child "number" of his cell, if he has one.
void showSeatBadge(engine::Node& cell, std::int64_t uid);
