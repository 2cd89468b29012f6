/*
 * Paints four plain rectangles on an SDL surface and returns them as the bytes of a PNG.
 */
#pragma once

#include <SDL_image.h>

#include <array>
#include <cstdint>
#include <string>

/// A PNG file whose quarters have these colours: upper left, upper right, lower left, lower right.
inline std::string makePng(int width, int height,
                           const std::array<std::uint32_t, 4>& colors = {0xFA785A, 0xFA785A, 0xFA785A, 0xFA785A}) {
    // The memory stream cannot grow, so this must hold the whole file: 1600 x 1600 gets 260,000
    // bytes.
    std::string file(static_cast<std::size_t>(width) * static_cast<std::size_t>(height) / 16 + 100'000, '\0');
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_RGBA32);
    for (int i = 0; i < 4; ++i) {
        const std::uint32_t color = colors[static_cast<std::size_t>(i)];
        // Rounding up leaves no gap at odd sizes: with width 5 the right quarter starts at 2 and
        // is 3 wide.
        const SDL_Rect quarter{i % 2 * width / 2, i / 2 * height / 2, (width + 1) / 2, (height + 1) / 2};
        SDL_FillRect(surface, &quarter, SDL_MapRGB(surface->format, color >> 16 & 255, color >> 8 & 255, color & 255));
    }
    SDL_RWops* out = SDL_RWFromMem(file.data(), static_cast<int>(file.size()));
    // The 0 keeps the stream open, as its position then tells the file's length.
    IMG_SavePNG_RW(surface, out, 0);
    file.resize(static_cast<std::size_t>(SDL_RWtell(out)));
    SDL_RWclose(out);
    SDL_FreeSurface(surface);
    return file;
}
