#pragma once

#include "engine/scene/node.h"

namespace engine {

/// Begins to decode all pictures that these objects and their puppets can show, hidden ones too, so that nobody has to
/// wait for them when they appear within the next minute.
void preparePictures(const Node& below);

}  // namespace engine
