#pragma once

#include <SDL.h>

#include <span>
#include <vector>

#include "engine/drawing/painter.h"

namespace engine {

/// Triangles on their way to the renderer, gathered by texture. A triangle joins an earlier call with its texture as
/// long as nothing that was drawn in between lies beneath it, so a screen takes few calls.
class TriangleBatches {
  public:
    explicit TriangleBatches(SDL_Renderer* renderer);

    /// Positions in pixels, all between `low` and `high`.
    void add(SDL_Texture* texture, std::span<const Vertex> vertices, std::span<const int> indices, Vec2 low, Vec2 high);
    /// Hands everything to the renderer.
    void flush();
    int calls() const { return calls_; }
    void resetCalls() { calls_ = 0; }

  private:
    struct Bounds {
        Vec2 low, high;
        bool meets(const Bounds& other) const {
            return low.x < other.high.x && other.low.x < high.x && low.y < other.high.y && other.low.y < high.y;
        }
    };
    struct Batch {
        SDL_Texture* texture = nullptr;
        std::vector<SDL_Vertex> vertices;
        std::vector<int> indices;
        std::vector<Bounds> parts;
    };

    Batch& batchFor(SDL_Texture* texture, const Bounds& bounds);
    void addInSoftware(Batch& batch, std::span<const Vertex> vertices, std::span<const int> indices);
    void addSplit(Batch& batch, const Vertex& a, const Vertex& b, const Vertex& c, float largest);

    SDL_Renderer* renderer_;
    bool software_;
    /// Emptied ones are kept for the next frame.
    std::vector<Batch> batches_;
    std::size_t used_ = 0;
    int calls_ = 0;
};

}  // namespace engine
