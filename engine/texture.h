#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/sprite.h"

struct SDL_Renderer;
struct SDL_Texture;

namespace engine {

/// A picture whose file is read and decoded when it is first drawn, and dropped when nobody drew it for a while.
class PictureTexture final : public Texture {
  public:
    using Read = std::function<std::shared_ptr<const std::string>()>;

    PictureTexture(std::string name, int width, int height, Read read);
    ~PictureTexture() override;

    int width() const override { return width_; }
    int height() const override { return height_; }
    /// None when the file cannot be decoded.
    SDL_Texture* use(SDL_Renderer* renderer, bool grey) const;

  private:
    struct Decoded;
    std::string name_;
    int width_, height_;
    Read read_;
    std::unique_ptr<Decoded> colored_, greyed_;
};

/// Called once a frame after drawing.
void dropUnusedTextures();
/// Before the renderer is destroyed; pictures are decoded anew for the next one.
void dropAllTextures();

/// Width and height from the head of a PNG, JPEG or WebP file; 0 and 0 when it is none or larger than 4096.
struct PixelSize {
    int width = 0, height = 0;
};
PixelSize pngSize(const std::string& bytes);

}  // namespace engine
