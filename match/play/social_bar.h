#pragma once

#include "engine/scene/node.h"

/// Emotes and gifts go through the match's server from now on, and those that come are seen here, until the root is
/// gone. The root has what a GameSocialPanel needs.
void bindSocialBar(engine::Node& root);
