#pragma once

#include <SDL.h>

#include "engine/base/geometry.h"

namespace engine {

/// Keys of the last frame are over.
void beginKeys();
/// Passes one of the system's events on. `field` is the game's part of the window in pixels, y down, and `density` the
/// number of pixels per step of the pointer.
void passOn(const SDL_Event& event, const Rect& field, float density);

}  // namespace engine
