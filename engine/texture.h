#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "engine/sprite.h"

struct SDL_Surface;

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
    struct Decoded {
        SDL_Texture* texture = nullptr;
        std::uint64_t lastUse = 0;
    };
    friend void dropUnusedTextures();
    friend void dropAllTextures();
    void decode(SDL_Renderer* renderer, bool grey, const Decoded& wanted) const;
    template <class Which>
    bool drop(Which which) const;

    std::string name_;
    int width_, height_;
    Read read_;
    /// With and without colours; each in full size and halved.
    mutable std::array<std::array<Decoded, MostHalvings + 1>, 2> decoded_;
    mutable bool broken_ = false;
    mutable std::unique_ptr<SDL_Surface, void (*)(SDL_Surface*)> prepared_;
};

/// Called once a frame after drawing.
void dropUnusedTextures();
/// Before the renderer is destroyed; pictures are decoded anew for the next one.
void dropAllTextures();

}  // namespace engine
