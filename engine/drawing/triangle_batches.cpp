/*
 * Collects triangles in batches, one texture each, and hands each batch to SDL in a single call.
 * add finds or opens a batch through batchFor and appends to it; flush draws the batches in the
 * order they were opened and empties them for reuse. Textures are held as bare pointers, so they
 * have to live until flush. For SDL's software renderer the triangles take another way, where
 * corners are rounded, upright rectangles reordered and large triangles split.
 */
#include "engine/drawing/triangle_batches.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "engine/drawing/clipper.h"

namespace engine {
namespace {

SDL_Vertex toSdl(const Vertex& vertex) {
    // Clamped first, since a float outside the range of Uint8 has no defined conversion; .5
    // becomes 128.
    const auto part = [](float value) { return static_cast<Uint8>(std::clamp(value, 0.f, 1.f) * 255 + .5f); };
    const Color& c = vertex.color;
    return {{vertex.position.x, vertex.position.y},
            {part(c.r), part(c.g), part(c.b), part(c.a)},
            {vertex.uv.x, vertex.uv.y}};
}

bool isSoftware(SDL_Renderer* renderer) {
    SDL_RendererInfo info{};
    return SDL_GetRendererInfo(renderer, &info) == 0 && (info.flags & SDL_RENDERER_SOFTWARE);
}

/// The upper left corner of an upright rectangle of one colour with an upright picture, which the software renderer
/// copies whatever its size. It wants the rectangle to begin there. None for all other triangles.
std::optional<std::size_t> firstCorner(std::span<const Vertex> v, std::span<const int> indices) {
    // Only the number of indices is looked at, so four corners with six indices are taken to be a
    // rectangle whose corners follow its outline.
    if (v.size() != 4 || indices.size() != 6) return {};
    std::size_t first = 0;
    for (std::size_t i = 0; i < 4; ++i) {
        const Vertex &here = v[i], &next = v[(i + 1) % 4];
        const bool upwards = here.position.x == next.position.x && here.uv.x == next.uv.x;
        const bool sideways = here.position.y == next.position.y && here.uv.y == next.uv.y;
        if (!(upwards || sideways) || !(here.color == next.color)) return {};
        // With y growing downwards, the upper left corner has the smallest sum: for 10,20 to 50,40
        // the sums are 30, 70, 90 and 50.
        if (here.position.x + here.position.y < v[first].position.x + v[first].position.y) first = i;
    }
    return first;
}

/// The software renderer cuts positions down to whole pixels; rounded, neighbours meet.
SDL_Vertex toWholePixels(const Vertex& vertex) {
    SDL_Vertex rounded = toSdl(vertex);
    rounded.position = {std::round(vertex.position.x), std::round(vertex.position.y)};
    return rounded;
}

}  // namespace

TriangleBatches::TriangleBatches(SDL_Renderer* renderer) : renderer_(renderer), software_(isSoftware(renderer)) {}

// Searches from the newest batch back. The texture is compared before the overlap, because
// triangles within one batch keep their order and may cover each other. With batches A and B, a
// new part for A joins A if it misses B; if it overlaps B it must open a third batch, or B would
// be drawn over it.
TriangleBatches::Batch& TriangleBatches::batchFor(SDL_Texture* texture, const Bounds& bounds) {
    for (std::size_t i = used_; i-- > 0;) {
        Batch& batch = batches_[i];
        if (batch.texture == texture) return batch;
        if (std::any_of(batch.parts.begin(), batch.parts.end(), [&](const Bounds& part) { return part.meets(bounds); }))
            break;
    }
    // Batches from used_ on are empty ones left by flush, whose vectors still have their memory.
    // The returned reference holds until the next batch is added here.
    if (used_ == batches_.size()) batches_.emplace_back();
    Batch& fresh = batches_[used_++];
    fresh.texture = texture;
    return fresh;
}

void TriangleBatches::add(SDL_Texture* texture, std::span<const Vertex> vertices, std::span<const int> indices,
                          Vec2 low, Vec2 high) {
    Batch& batch = batchFor(texture, {low, high});
    // Later parts are tested against these bounds, so vertices outside them could end up drawn in
    // the wrong order.
    batch.parts.push_back({low, high});
    if (software_) return addInSoftware(batch, vertices, indices);
    // Indices count from the start of the batch: with 8 vertices there already, index 2 becomes
    // 10.
    const int first = static_cast<int>(batch.vertices.size());
    for (const Vertex& vertex : vertices) batch.vertices.push_back(toSdl(vertex));
    for (const int index : indices) batch.indices.push_back(first + index);
}

void TriangleBatches::flush() {
    for (std::size_t i = 0; i < used_; ++i) {
        Batch& batch = batches_[i];
        SDL_RenderGeometry(renderer_, batch.texture, batch.vertices.data(), static_cast<int>(batch.vertices.size()),
                           batch.indices.data(), static_cast<int>(batch.indices.size()));
        batch.vertices.clear();
        batch.indices.clear();
        batch.parts.clear();
    }
    // Adds up over several flushes until resetCalls.
    calls_ += static_cast<int>(used_);
    used_ = 0;
}

// --- the software renderer -------------------------------------------------------------------------------------------

void TriangleBatches::addInSoftware(Batch& batch, std::span<const Vertex> vertices, std::span<const int> indices) {
    if (const auto corner = firstCorner(vertices, indices)) {
        const int first = static_cast<int>(batch.vertices.size());
        // Goes round from the upper left corner, keeping the direction: if that is corner 2, the
        // order is 2, 3, 0, 1. The given indices no longer fit then, hence the fixed ones below.
        for (std::size_t i = 0; i < 4; ++i) batch.vertices.push_back(toWholePixels(vertices[(*corner + i) % 4]));
        for (const int index : {0, 1, 2, 0, 2, 3}) batch.indices.push_back(first + index);
        return;
    }
    // Its triangles multiply their area with places in the texture in 32 bits: large ones would read far outside.
    int width = 255, height = 255;
    if (batch.texture) SDL_QueryTexture(batch.texture, nullptr, nullptr, &width, &height);
    // The larger the texture, the smaller the allowed area: 250000 square pixels for a side of
    // 1000, about 980000 without a texture.
    const float largest = 2.5e8f / static_cast<float>(std::max(width, height));
    for (std::size_t i = 0; i + 2 < indices.size(); i += 3) {
        const auto corner = [&](std::size_t n) -> const Vertex& {
            return vertices[static_cast<std::size_t>(indices[i + n])];
        };
        addSplit(batch, corner(0), corner(1), corner(2), largest);
    }
}

void TriangleBatches::addSplit(Batch& batch, const Vertex& a, const Vertex& b, const Vertex& c, float largest) {
    const auto [left, right] = std::minmax({a.position.x, b.position.x, c.position.x});
    const auto [low, high] = std::minmax({a.position.y, b.position.y, c.position.y});
    // Measures the box around the triangle. Cutting at the middles of the sides halves its width
    // and height, so each piece has a quarter of the area: 1000 by 1000 with a limit of 250000 is
    // split once.
    if ((right - left) * (high - low) > largest) {
        const Vertex ab = between(a, b, .5f), bc = between(b, c, .5f), ca = between(c, a, .5f);
        addSplit(batch, a, ab, ca, largest);
        addSplit(batch, ab, b, bc, largest);
        addSplit(batch, ca, bc, c, largest);
        addSplit(batch, ab, bc, ca, largest);
        return;
    }
    for (const Vertex* vertex : {&a, &b, &c}) {
        // Taken before the vertex is added, so it is that vertex's own index; the pieces share no
        // vertices.
        batch.indices.push_back(static_cast<int>(batch.vertices.size()));
        batch.vertices.push_back(toWholePixels(*vertex));
    }
}

}  // namespace engine
