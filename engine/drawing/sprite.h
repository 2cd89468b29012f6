#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/geometry.h"

struct SDL_Renderer;
struct SDL_Texture;

namespace engine {

/// A picture file in memory-saving form: its pixels are decoded at the first drawing and dropped when long unused.
class Texture {
  public:
    virtual ~Texture() = default;
    virtual int width() const = 0;
    virtual int height() const = 0;
    /// Ready for drawing, also without its colours; none when the file cannot be decoded. A picture that is drawn much
    /// smaller than it is comes halved up to three times, else it would flicker and look torn.
    static constexpr int MostHalvings = 3;
    virtual SDL_Texture* use(SDL_Renderer* renderer, bool grey, int halvings = 0) const = 0;
};

/// One picture, cut out of a texture. Shared, never changed.
struct Sprite {
    std::string name;
    std::shared_ptr<Texture> texture;
    /// In the texture, from 0 to 1, y down as in picture files.
    Rect uv;
    /// In units of the canvas, whatever resolution it was rendered at.
    Vec2 size;
};
using SpritePtr = std::shared_ptr<const Sprite>;

}  // namespace engine
