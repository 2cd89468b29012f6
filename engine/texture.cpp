/*
 * Decodes pictures into SDL textures when they are first drawn, in color or grey and at several
 * halved sizes, and drops those long unused. `use` stamps the size it hands out with the current
 * frame, and dropUnusedTextures advances that count and compares. Objects that hold textures stand
 * in one shared list, which both dropping functions walk.
 */
#include "engine/texture.h"

#include <SDL.h>

#include <algorithm>
#include <vector>

#include "engine/pixels.h"
#include "engine/text_pictures.h"

namespace engine {
namespace {

constexpr std::uint64_t FramesUnused = 60 * 60;

std::uint64_t frame = 0;

std::vector<const PictureTexture*>& decodedTextures() {
    static std::vector<const PictureTexture*> all;
    return all;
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
    if (drop([](const Decoded&) { return true; })) std::erase(decodedTextures(), this);
}

// Needs neither the renderer nor the list, so the slow decoding can be done ahead of the first
// use(); otherwise decode() calls it.
bool PictureTexture::prepare() const {
    const std::shared_ptr<const std::string> file = read_();
    prepared_ = decodePicture(name_, file ? *file : "");
    return prepared_ != nullptr;
}

SDL_Texture* PictureTexture::use(SDL_Renderer* renderer, bool grey, int halvings) const {
    Decoded& wanted = decoded_[grey][static_cast<std::size_t>(std::clamp(halvings, 0, MostHalvings))];
    // After a failure `broken_` keeps later draws from trying again; they get nullptr.
    if (!wanted.texture && !broken_) decode(renderer, grey, wanted);
    wanted.lastUse = frame;
    return wanted.texture;
}

/// Makes the wanted size and, since decoding is the slow part, all smaller ones.
void PictureTexture::decode(SDL_Renderer* renderer, bool grey, const Decoded& wanted) const {
    if (!prepared_) prepare();
    // The surface serves one decoding only. A later one, say for grey after color, finds it empty
    // and reads the picture again.
    Pixels pixels = std::move(prepared_);
    if (pixels && grey) removeColors(*pixels);
    bool reached = false;
    // Goes from full size downwards and halves on the way even where it makes nothing: for
    // halvings 1, size 0 is only passed through.
    for (Decoded& decoded : decoded_[grey]) {
        reached = reached || &decoded == &wanted;
        if (pixels && reached && !decoded.texture) {
            spreadColors(*pixels);
            decoded.texture = SDL_CreateTextureFromSurface(renderer, pixels.get());
            decoded.lastUse = frame;
            SDL_SetTextureBlendMode(decoded.texture, SDL_BLENDMODE_BLEND);
            SDL_SetTextureScaleMode(decoded.texture, SDL_ScaleModeLinear);
        }
        if (pixels && &decoded != &decoded_[grey].back()) pixels = halve(*pixels);
    }
    broken_ = !wanted.texture;
    std::vector<const PictureTexture*>& all = decodedTextures();
    if (!broken_ && std::find(all.begin(), all.end(), this) == all.end()) all.push_back(this);
}

/// Whether anything had been decoded.
template <class Which>
bool PictureTexture::drop(Which which) const {
    bool any = false;
    for (auto& sizes : decoded_)
        for (Decoded& decoded : sizes) {
            if (!decoded.texture) continue;
            any = true;
            if (!which(decoded)) continue;
            SDL_DestroyTexture(decoded.texture);
            decoded.texture = nullptr;
        }
    return any;
}

void dropUnusedTextures() {
    ++frame;
    // drop() tells whether there was a texture before it dropped any, so an object that loses its
    // last one leaves the list a call later.
    std::erase_if(decodedTextures(), [](const PictureTexture* texture) {
        return !texture->drop([](const auto& decoded) { return frame - decoded.lastUse > FramesUnused; });
    });
}

void dropAllTextures() {
    for (const PictureTexture* texture : decodedTextures()) texture->drop([](const auto&) { return true; });
    decodedTextures().clear();
    dropTextPictures();
}

}  // namespace engine
