#pragma once

#include <string>

#include "engine/scene/node.h"
#include "tools/viewer/packed.h"

namespace viewer {

/// Shows all clips of a puppet, a row for each: how it moves from the clip's start to its end. False when no bundle has
/// a puppet of that name.
bool addPuppetSheet(engine::Node& canvas, const Bundles& bundles, const std::string& name);

}  // namespace viewer
