/*
 * Turns the bytes of a picture file into RGBA surfaces of falling size. The file is decoded once
 * and converted to a fixed byte order, on which the later steps rely when they walk the bytes.
 * Colours are removed before the first halving, so the smaller sizes inherit the grey. A size is
 * halved before it is kept or released, because the next one is made from it.
 */
#include "engine/drawing/pixels.h"

#include <SDL_image.h>

#include <algorithm>

#include "engine/base/log.h"

namespace engine {
namespace {

Pixels decode(const std::string& name, const std::string& file) {
    // Once, before several threads would do it at the same time.
    [[maybe_unused]] static const int formats = IMG_Init(IMG_INIT_PNG | IMG_INIT_JPG);
    // The stream reads straight from `file` without a copy, and the 1 lets SDL_image close it when
    // done.
    const Pixels read(IMG_Load_RW(SDL_RWFromConstMem(file.data(), static_cast<int>(file.size())), 1), SDL_FreeSurface);
    if (!read) log(LogLevel::Error, name + " cannot be decoded: " + IMG_GetError());
    return {read ? SDL_ConvertSurfaceFormat(read.get(), SDL_PIXELFORMAT_RGBA32, 0) : nullptr, SDL_FreeSurface};
}

/// From the outline of something disabled to its brightest light, like the boxes that are disabled.
void removeColors(SDL_Surface& surface) {
    constexpr int Dark[] = {0x8C, 0x7A, 0x98}, Light[] = {0xF7, 0xF2, 0xF9};
    for (int y = 0; y < surface.h; ++y) {
        auto* byte = static_cast<Uint8*>(surface.pixels) + y * surface.pitch;
        for (int x = 0; x < surface.w; ++x, byte += 4) {
            // The weights add up to 256, so white stays 255. Pure red gives 255 * 77 >> 8 = 76,
            // and its red byte becomes 140 + 107 * 76 / 255 = 171. Alpha is left alone.
            const int light = (byte[0] * 77 + byte[1] * 150 + byte[2] * 29) >> 8;
            for (int i = 0; i < 3; ++i) byte[i] = static_cast<Uint8>(Dark[i] + (Light[i] - Dark[i]) * light / 255);
        }
    }
}

/// Clear pixels next to a picture take its colour, else smooth scaling would draw a dark rim.
void spreadColors(SDL_Surface& surface) {
    auto* pixels = static_cast<Uint32*>(surface.pixels);
    const int width = surface.w, height = surface.h, pitch = surface.pitch / 4;
    const Uint32 opaque = surface.format->Amask, color = ~opaque;
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            Uint32& pixel = pixels[y * pitch + x];
            if (pixel & opaque) continue;
            const auto take = [&](int dx, int dy) {
                const int nx = x + dx, ny = y + dy;
                if (nx < 0 || ny < 0 || nx >= width || ny >= height) return false;
                const Uint32 neighbour = pixels[ny * pitch + nx];
                // Alpha stays 0, so a filled pixel never becomes a source itself: colours spread
                // by one pixel, whatever the order of the walk.
                if (neighbour & opaque) pixel = neighbour & color;
                return (neighbour & opaque) != 0;
            };
            take(-1, 0) || take(1, 0) || take(0, -1) || take(0, 1);
        }
}

Pixels halve(const SDL_Surface& pixels) {
    // Rounds up, so a side of 1 stays 1 and a side of 5 gives 3, where the last pixel reads column
    // 4 twice.
    const int width = (pixels.w + 1) / 2, height = (pixels.h + 1) / 2;
    Pixels half(SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_RGBA32), SDL_FreeSurface);
    if (!half) return half;
    const auto row = [&](int y) {
        return static_cast<const Uint8*>(pixels.pixels) + std::min(y, pixels.h - 1) * pixels.pitch;
    };
    for (int y = 0; y < height; ++y) {
        const Uint8 *upper = row(2 * y), *lower = row(2 * y + 1);
        auto* out = static_cast<Uint8*>(half->pixels) + y * half->pitch;
        for (int x = 0; x < width; ++x, out += 4) {
            const int left = 8 * x, right = 4 * std::min(2 * x + 1, pixels.w - 1);
            const Uint8* const four[] = {upper + left, upper + right, lower + left, lower + right};
            // Clear pixels have no say in the colour.
            unsigned red = 0, green = 0, blue = 0, alpha = 0;
            for (const Uint8* pixel : four) {
                red += pixel[0] * pixel[3];
                green += pixel[1] * pixel[3];
                blue += pixel[2] * pixel[3];
                alpha += pixel[3];
            }
            // Four clear pixels would divide by zero; they give clear black instead. One opaque
            // pixel beside three clear ones keeps its full colour and gets alpha (255 + 2) / 4 =
            // 64.
            const unsigned weight = std::max(alpha, 1u);
            out[0] = static_cast<Uint8>(red / weight);
            out[1] = static_cast<Uint8>(green / weight);
            out[2] = static_cast<Uint8>(blue / weight);
            out[3] = static_cast<Uint8>((alpha + 2) / 4);
        }
    }
    return half;
}

}  // namespace

std::vector<Pixels> decodeSizes(const std::string& name, const std::string& file, bool grey, int first, int halvings) {
    std::vector<Pixels> sizes;
    Pixels pixels = decode(name, file);
    if (pixels && grey) removeColors(*pixels);
    // A halving that fails leaves `next` empty, which ends the loop with a shorter list.
    for (int size = 0; pixels && size <= halvings; ++size) {
        Pixels next = size < halvings ? halve(*pixels) : Pixels(nullptr, SDL_FreeSurface);
        if (size >= first)
            spreadColors(*pixels);
        else
            pixels.reset();
        // A skipped size leaves an empty pointer, so the index stays the number of halvings:
        // `first` 1 and `halvings` 3 give nothing, a half, a quarter and an eighth.
        sizes.push_back(std::move(pixels));
        pixels = std::move(next);
    }
    return sizes;
}

}  // namespace engine
