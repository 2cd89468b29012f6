#pragma once

#include <SDL_image.h>

#include <string>

/// A PNG file of one colour.
inline std::string makePng(int width, int height) {
    std::string file(static_cast<std::size_t>(width) * height / 16 + 100'000, '\0');
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_RGBA32);
    SDL_FillRect(surface, nullptr, SDL_MapRGBA(surface->format, 250, 120, 90, 255));
    SDL_RWops* out = SDL_RWFromMem(file.data(), static_cast<int>(file.size()));
    IMG_SavePNG_RW(surface, out, 0);
    file.resize(static_cast<std::size_t>(SDL_RWtell(out)));
    SDL_RWclose(out);
    SDL_FreeSurface(surface);
    return file;
}
