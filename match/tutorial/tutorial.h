#pragma once

#include "match/guide/guide_part.h"

/// Gives new players their tutorial, as soon as the client has all the panels that it leads through.
void registerTutorial();

// Beside the tutorial, for GuidePart::Lead.
namespace GameGuide {

/// To a map that can be put together.
GuidePart::Step guide_map();
/// Out of the lobby's welcome, if that shows.
GuidePart::Step guide_welcome();

}  // namespace GameGuide
