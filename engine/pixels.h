#pragma once

#include <SDL.h>

#include <memory>
#include <string>

namespace engine {

/// Four bytes per pixel: red, green, blue, alpha.
using Pixels = std::unique_ptr<SDL_Surface, void (*)(SDL_Surface*)>;

/// Logs why when the file is no picture, and gives none.
Pixels decodePicture(const std::string& name, const std::string& file);
void removeColors(SDL_Surface& pixels);
/// Clear pixels next to a picture take its colour, else smooth scaling would draw a dark rim.
void spreadColors(SDL_Surface& pixels);
/// The same picture at half its size.
Pixels halve(const SDL_Surface& pixels);

}  // namespace engine
