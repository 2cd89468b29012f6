#pragma once

#include <memory>
#include <span>
#include <vector>

#include "engine/base/geometry.h"
#include "engine/drawing/sprite.h"

struct SDL_Renderer;
struct SDL_Texture;

namespace engine {

struct Vertex {
    Vec2 position;
    Color color;
    Vec2 uv;
};

/// Collects triangles in the order of drawing and hands them to the renderer in as few calls as possible.
/// Positions are given in the drawing node's own space; the painter carries them to the screen.
class Painter {
  public:
    explicit Painter(SDL_Renderer* renderer);
    ~Painter();

    /// `toPixels` carries canvas units (origin at the centre, y up) to pixels (y down).
    void begin(const Transform& toPixels);
    /// Everything that follows lies in this space, given in canvas units.
    void setSpace(const Transform& toCanvas);
    /// Everything that follows is as much clearer, from 1 for as it is to 0 for not to be seen.
    void setFade(float fade);
    /// Cuts everything that follows to a rectangle with round corners in this space.
    void pushClip(const Rect& rect, float radius);
    void popClip();

    /// With a sprite, `uv` runs from its upper left corner (0, 0) to its lower right one (1, 1).
    void triangles(std::span<const Vertex> vertices, std::span<const int> indices, const Sprite* sprite = nullptr,
                   bool grey = false);
    /// A plain rectangle, or `part` of a picture (from 0 to 1, y up).
    void quad(const Rect& rect, const Color& color, const Sprite* sprite = nullptr, const Rect& part = {0, 0, 1, 1},
              bool grey = false);
    /// A text's own texture; the rectangle shows all of it, moved to the nearest whole pixel.
    void picture(const Rect& rect, const Color& color, SDL_Texture* texture);
    void finish();

    /// Pixels per unit of the canvas; texts are rendered at this scale.
    float pixelsPerUnit() const;
    SDL_Renderer* renderer() const;
    int drawCalls() const;

  private:
    struct Inside;
    std::unique_ptr<Inside> inside_;
};

}  // namespace engine
