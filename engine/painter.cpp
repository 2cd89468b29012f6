/*
 * Gathers triangles into one batch and gives it to SDL when the texture changes or the frame ends,
 * which keeps the number of calls low. Shapes are moved into pixels and cut by the clipper as they
 * are added, so a new space or clip needs no flush. A frame starts with begin, sets spaces and
 * clips between its shapes, and must end with finish, or the last batch is not drawn.
 */
#include "engine/painter.h"

#include <SDL.h>

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/clipper.h"
#include "engine/shape_mesh.h"

namespace engine {
namespace {

// Adding .5 rounds to the nearest step: .5 becomes 128, and 1 becomes 255. Values outside 0 to 1
// are clamped first, since they would not fit a byte.
SDL_Vertex toSdl(const Vertex& vertex) {
    const auto part = [](float value) { return static_cast<Uint8>(std::clamp(value, 0.f, 1.f) * 255 + .5f); };
    const Color& c = vertex.color;
    return {{vertex.position.x, vertex.position.y},
            {part(c.r), part(c.g), part(c.b), part(c.a)},
            {vertex.uv.x, vertex.uv.y}};
}

}  // namespace

struct Painter::Inside {
    SDL_Renderer* renderer;
    // `toPixels` holds for the whole frame, while `space` is what the next vertices and clips are
    // moved by.
    Transform toPixels, space;
    Clipper clipper;
    /// Waiting for a call with another texture.
    SDL_Texture* texture = nullptr;
    std::vector<SDL_Vertex> vertices;
    std::vector<int> indices;
    // Scratch list of add, kept as a member so that its memory is used again.
    std::vector<Vertex> cut;
    int calls = 0;

    // Does nothing but clear when no triangle waits, so a change of texture without shapes costs
    // no call.
    void flush() {
        if (!indices.empty()) {
            SDL_RenderGeometry(renderer, texture, vertices.data(), static_cast<int>(vertices.size()), indices.data(),
                               static_cast<int>(indices.size()));
            ++calls;
        }
        vertices.clear();
        indices.clear();
    }

    void add(std::span<const Vertex> added, std::span<const int> order, SDL_Texture* with, const Rect& uv) {
        // The waiting triangles belong to the old texture and must go out before it is replaced.
        if (with != texture) flush();
        texture = with;
        // Maps 0 to 1 onto the sprite's part of its texture: with uv.x .25 and uv.w .5, a vertex
        // at .5 lands at .5.
        const auto place = [&](const Vertex& vertex) {
            return Vertex{
                space.apply(vertex.position), vertex.color, {uv.x + vertex.uv.x * uv.w, uv.y + vertex.uv.y * uv.h}};
        };
        // `order` counts from the start of `added`. With four vertices already waiting, 0, 1, 2
        // become 4, 5, 6.
        const int first = static_cast<int>(vertices.size());
        if (clipper.empty()) {
            for (const Vertex& vertex : added) vertices.push_back(toSdl(place(vertex)));
            for (const int index : order) indices.push_back(first + index);
            return;
        }
        cut.clear();
        // Works on whole triangles; one or two indices left over at the end are ignored.
        for (std::size_t i = 0; i + 2 < order.size(); i += 3) {
            const auto corner = [&](std::size_t n) { return place(added[static_cast<std::size_t>(order[i + n])]); };
            const Vertex triangle[3] = {corner(0), corner(1), corner(2)};
            clipper.cut(triangle, cut);
        }
        // The pieces come as loose triangles that share no corners, so the indices simply count
        // up.
        for (const Vertex& vertex : cut) {
            indices.push_back(static_cast<int>(vertices.size()));
            vertices.push_back(toSdl(vertex));
        }
    }
};

Painter::Painter(SDL_Renderer* renderer) : inside_(std::make_unique<Inside>()) {
    inside_->renderer = renderer;
}

Painter::~Painter() = default;

void Painter::begin(const Transform& toPixels) {
    inside_->toPixels = inside_->space = toPixels;
    inside_->clipper.clear();
    inside_->calls = 0;
}

void Painter::setSpace(const Transform& toCanvas) {
    // Starts from `toPixels` each time, so a call replaces the last space instead of adding to it.
    inside_->space = inside_->toPixels * toCanvas;
}

void Painter::pushClip(const Rect& rect, float radius) {
    std::vector<Vec2> outline = roundRectOutline(rect, radius);
    // The outline is fixed in pixels now. A later setSpace does not move it.
    for (Vec2& point : outline) point = inside_->space.apply(point);
    inside_->clipper.push(std::move(outline), radius > 0);
}

void Painter::popClip() {
    inside_->clipper.pop();
}

void Painter::triangles(std::span<const Vertex> vertices, std::span<const int> indices, const Sprite* sprite,
                        bool grey) {
    SDL_Texture* texture = sprite ? sprite->texture->use(inside_->renderer, grey) : nullptr;
    // A sprite whose texture is not there is left out; going on with null would draw a plain
    // coloured shape in its place.
    if (sprite && !texture) return;
    inside_->add(vertices, indices, texture, sprite ? sprite->uv : Rect{0, 0, 1, 1});
}

void Painter::quad(const Rect& rect, const Color& color, const Sprite* sprite, const Rect& part, bool grey) {
    // `part` counts y from the bottom, the texture from the top: y 0 and h .25 give top .75 and
    // bottom 1.
    const float left = part.x, right = part.x + part.w, top = 1 - part.y - part.h, bottom = 1 - part.y;
    const std::array<Vertex, 4> corners{{{{rect.x, rect.y}, color, {left, bottom}},
                                         {{rect.x + rect.w, rect.y}, color, {right, bottom}},
                                         {{rect.x + rect.w, rect.y + rect.h}, color, {right, top}},
                                         {{rect.x, rect.y + rect.h}, color, {left, top}}}};
    static constexpr std::array<int, 6> order{0, 1, 2, 0, 2, 3};
    triangles(corners, order, sprite, grey);
}

void Painter::picture(const Rect& rect, const Color& color, SDL_Texture* texture) {
    const std::array<Vertex, 4> corners{{{{rect.x, rect.y}, color, {0, 1}},
                                         {{rect.x + rect.w, rect.y}, color, {1, 1}},
                                         {{rect.x + rect.w, rect.y + rect.h}, color, {1, 0}},
                                         {{rect.x, rect.y + rect.h}, color, {0, 0}}}};
    static constexpr std::array<int, 6> order{0, 1, 2, 0, 2, 3};
    inside_->add(corners, order, texture, {0, 0, 1, 1});
}

void Painter::finish() {
    inside_->flush();
    // Forgotten so that no texture is held on to beyond the frame.
    inside_->texture = nullptr;
}

float Painter::pixelsPerUnit() const {
    const Transform& t = inside_->toPixels;
    // The determinant tells how much areas grow, its root how much lengths do. It is negative when
    // y is flipped: a = 2 and d = -2 give -4, and so 2 pixels per unit.
    return std::sqrt(std::abs(t.a * t.d - t.b * t.c));
}

SDL_Renderer* Painter::renderer() const {
    return inside_->renderer;
}

int Painter::drawCalls() const {
    return inside_->calls;
}

}  // namespace engine
