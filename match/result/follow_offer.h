#pragma once

#include <cstdint>

#include "engine/scene/node.h"

/// The button beside a player of the result, which follows him if the own player does not yet.
void offerToFollow(engine::Node& button, std::int64_t uid);
