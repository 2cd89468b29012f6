#pragma once

#include <SDL.h>

#include <memory>
#include <string>
#include <vector>

namespace engine {

/// Four bytes per pixel: red, green, blue, alpha.
using Pixels = std::unique_ptr<SDL_Surface, void (*)(SDL_Surface*)>;

/// Decodes a picture file into its full size and `halvings` halved ones, without those before `first`. Gives nothing,
/// and logs why, when the file is damaged. Any thread may do this.
std::vector<Pixels> decodeSizes(const std::string& name, const std::string& file, bool grey, int first, int halvings);

}  // namespace engine
