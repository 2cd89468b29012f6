#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "engine/drawing/sprite.h"

namespace engine {

/// A picture whose file is read and decoded when it is first drawn, and dropped when nobody drew it for a while.
class PictureTexture final : public Texture {
  public:
    using Read = std::function<std::shared_ptr<const std::string>()>;

    PictureTexture(std::string name, int width, int height, Read read);
    ~PictureTexture() override;

    int width() const override { return width_; }
    int height() const override { return height_; }
    SDL_Texture* use(SDL_Renderer* renderer, bool grey, int halvings) const override;
    /// Decodes it already now, so that the first drawing need not wait; false when the file is damaged.
    /// Another thread may do this before it hands the texture over.
    bool prepare() const;

  private:
    struct Sized {
        SDL_Texture* texture = nullptr;
        std::uint64_t lastUse = 0;
    };
    struct Decoding;
    friend void awaitFirstDrawing(const std::shared_ptr<Texture>& picture);
    friend void decodeAhead(const std::shared_ptr<Texture>& picture);
    friend void uploadAhead(SDL_Renderer* renderer);
    friend void dropUnusedTextures();
    friend void dropAllTextures();
    std::shared_ptr<Decoding> decode(bool grey, int first, bool elsewhere) const;
    static void awaitDecoding(const Decoding& decoding);
    /// Makes textures of so many sizes that have been decoded. True when none is left.
    bool take(Decoding& decoding, SDL_Renderer* renderer, bool grey, int most) const;
    template <class Which>
    bool drop(Which which) const;

    std::string name_;
    int width_, height_;
    Read read_;
    /// With and without colours; each in full size and halved.
    mutable std::array<std::array<Sized, MostHalvings + 1>, 2> sizes_;
    mutable std::array<std::shared_ptr<Decoding>, 2> decoding_;
    mutable bool broken_ = false, prepared_ = false;
};

/// Whether pictures are decoded on other threads, and appear when they are ready, or at once while everybody waits.
void decodeInBackground(bool background);
/// After a frame that was the first to need some pictures: waits until they are there, but not for long. True when the
/// frame is worth drawing again.
bool waitForPictures();

/// One that was decoded for its first drawing: when that doesn't come soon, it is decoded once more later.
void awaitFirstDrawing(const std::shared_ptr<Texture>& picture);
/// A picture that will be seen soon: it is decoded while nobody waits for it, and stays ready for a minute.
void decodeAhead(const std::shared_ptr<Texture>& picture);
/// Called once a frame: one size of one such picture becomes ready for drawing. More would make the frame long.
void uploadAhead(SDL_Renderer* renderer);

/// Another scene has come: what it doesn't draw in its first seconds either need not wait for a minute.
void expectOtherPictures();
/// Called once a frame after drawing.
void dropUnusedTextures();
/// Before the renderer is destroyed; pictures are decoded anew for the next one.
void dropAllTextures();

}  // namespace engine
