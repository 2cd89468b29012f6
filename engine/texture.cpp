#include "engine/texture.h"

#include <SDL.h>
#include <SDL_image.h>

#include <algorithm>
#include <vector>

#include "engine/log.h"
#include "engine/text_pictures.h"

namespace engine {
namespace {

constexpr std::uint64_t FramesUnused = 60 * 60;

std::uint64_t frame = 0;

std::vector<const PictureTexture*>& decodedTextures() {
    static std::vector<const PictureTexture*> all;
    return all;
}

using Surface = std::unique_ptr<SDL_Surface, void (*)(SDL_Surface*)>;

/// Clear pixels next to a picture take its colour, else smooth scaling would draw a dark rim.
void bleed(SDL_Surface& surface) {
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
                if (neighbour & opaque) pixel = neighbour & color;
                return (neighbour & opaque) != 0;
            };
            take(-1, 0) || take(1, 0) || take(0, -1) || take(0, 1);
        }
}

void removeColors(SDL_Surface& surface) {
    for (int y = 0; y < surface.h; ++y) {
        auto* byte = static_cast<Uint8*>(surface.pixels) + y * surface.pitch;
        for (int x = 0; x < surface.w; ++x, byte += 4)
            byte[0] = byte[1] = byte[2] = static_cast<Uint8>((byte[0] * 77 + byte[1] * 150 + byte[2] * 29) >> 8);
    }
}

Surface decode(const std::string& name, const std::string& bytes) {
    Surface read(IMG_Load_RW(SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size())), 1), SDL_FreeSurface);
    if (!read) log(LogLevel::Error, name + " cannot be decoded: " + IMG_GetError());
    return {read ? SDL_ConvertSurfaceFormat(read.get(), SDL_PIXELFORMAT_RGBA32, 0) : nullptr, SDL_FreeSurface};
}

}  // namespace

PictureTexture::PictureTexture(std::string name, int width, int height, Read read)
    : name_(std::move(name)),
      width_(width),
      height_(height),
      read_(std::move(read)),
      prepared_(nullptr, SDL_FreeSurface) {}

PictureTexture::~PictureTexture() {
    // One that was never drawn may end on another thread, where the list is out of reach.
    if (!colored_.texture && !greyed_.texture) return;
    drop(colored_);
    drop(greyed_);
    std::erase(decodedTextures(), this);
}

void PictureTexture::drop(Decoded& decoded) {
    if (decoded.texture) SDL_DestroyTexture(decoded.texture);
    decoded.texture = nullptr;
}

bool PictureTexture::prepare() const {
    const std::shared_ptr<const std::string> bytes = read_();
    prepared_ = decode(name_, bytes ? *bytes : "");
    return prepared_ != nullptr;
}

SDL_Texture* PictureTexture::use(SDL_Renderer* renderer, bool grey) const {
    Decoded& decoded = grey ? greyed_ : colored_;
    decoded.lastUse = frame;
    if (decoded.texture || decoded.broken) return decoded.texture;
    if (!prepared_) prepare();
    if (const Surface surface = std::move(prepared_)) {
        if (grey) removeColors(*surface);
        bleed(*surface);
        decoded.texture = SDL_CreateTextureFromSurface(renderer, surface.get());
    }
    decoded.broken = !decoded.texture;
    if (decoded.texture) {
        SDL_SetTextureBlendMode(decoded.texture, SDL_BLENDMODE_BLEND);
        SDL_SetTextureScaleMode(decoded.texture, SDL_ScaleModeLinear);
        std::vector<const PictureTexture*>& all = decodedTextures();
        if (std::find(all.begin(), all.end(), this) == all.end()) all.push_back(this);
    }
    return decoded.texture;
}

void dropUnusedTextures() {
    ++frame;
    std::erase_if(decodedTextures(), [](const PictureTexture* texture) {
        for (PictureTexture::Decoded* decoded : {&texture->colored_, &texture->greyed_})
            if (frame - decoded->lastUse > FramesUnused) PictureTexture::drop(*decoded);
        return !texture->colored_.texture && !texture->greyed_.texture;
    });
}

void dropAllTextures() {
    for (const PictureTexture* texture : decodedTextures()) {
        PictureTexture::drop(texture->colored_);
        PictureTexture::drop(texture->greyed_);
    }
    decodedTextures().clear();
    dropTextPictures();
}

}  // namespace engine
