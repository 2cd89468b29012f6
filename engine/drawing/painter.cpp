/*
 * Turns meshes, rectangles and text pictures into coloured triangles in pixels and gathers them in
 * batches for the renderer. All of them pass through one add, which places and fades the vertices,
 * asks the clipper what remains, and only then looks for a texture. Space, fade and clips are
 * state that acts on later calls, so they must be set before the drawing they concern. A frame
 * runs from begin to finish, which flushes the batches.
 */
#include "engine/drawing/painter.h"

#include <SDL.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <optional>

#include "engine/drawing/clipper.h"
#include "engine/drawing/shape_mesh.h"
#include "engine/drawing/triangle_batches.h"

namespace engine {

namespace {

constexpr float SharpUpTo = 2.2f;
/// How many pixels around the screen are still drawn.
constexpr float BesideScreen = 1000;

}  // namespace

struct Painter::Inside {
    SDL_Renderer* renderer;
    TriangleBatches batches;
    Transform toPixels, space;
    float fade = 1;
    Clipper clipper;
    // Kept from call to call, so that drawing allocates nothing.
    std::vector<Vertex> placed, cut;
    // Holds 0, 1, 2 and so on. It only grows, and cut triangles use as much of its front as they
    // need.
    std::vector<int> cutOrder;
    std::vector<Vec2> outline;

    explicit Inside(SDL_Renderer* with) : renderer(with), batches(with) {}

    /// `findTexture` is asked only when something of the triangles will be seen.
    template <class FindTexture>
    void add(std::span<const Vertex> vertices, std::span<const int> order, const Rect& uv, FindTexture findTexture) {
        if (order.empty()) return;
        placed.clear();
        // The bounds start at a real vertex, so a mesh with indices must have vertices too. They
        // cover all vertices, even those that no index names.
        Vec2 low = space.apply(vertices.front().position), high = low;
        for (const Vertex& vertex : vertices) {
            const Vec2 place = space.apply(vertex.position);
            low = {std::min(low.x, place.x), std::min(low.y, place.y)};
            high = {std::max(high.x, place.x), std::max(high.y, place.y)};
            Color color = vertex.color;
            color.a *= fade;
            // The vertex's uv is a part of the sprite's area: with x = .5 and w = .25, a value of
            // .5 becomes .625 of the whole texture.
            placed.push_back({place, color, {uv.x + vertex.uv.x * uv.w, uv.y + vertex.uv.y * uv.h}});
        }
        // One infinite or NaN bound is enough to make the sum non-finite, even when two infinities
        // of opposite sign meet.
        if (!std::isfinite(low.x + low.y + high.x + high.y)) return;
        const Clipper::Fate fate = clipper.fateOf(low, high);
        if (fate == Clipper::Fate::Gone) return;
        // An optional that holds null means plain colour, an empty one that there is no texture to
        // draw with. The call must follow the loop above, because the search for a sprite's
        // texture measures the placed vertices.
        const std::optional<SDL_Texture*> texture = findTexture();
        if (!texture) return;
        if (fate == Clipper::Fate::Whole)
            batches.add(*texture, placed, order, low, high);
        else
            addCut(order, *texture, low, high);
    }

    /// How often the picture must be halved until it has about as many pixels as the screen shows of it.
    int halvingsFor(const Texture& texture, std::span<const int> order) const {
        // Compares picture pixels with screen pixels along the first two sides of the first
        // triangle, for a quad its width and height. The order must therefore hold at least three
        // indices, and the lower limit of .01 keeps a collapsed side from dividing by zero.
        const Vec2 pixels{static_cast<float>(texture.width()), static_cast<float>(texture.height())};
        const auto ratio = [&](int from, int to) {
            const Vertex &a = placed[static_cast<std::size_t>(from)], &b = placed[static_cast<std::size_t>(to)];
            return ((b.uv - a.uv) * pixels).length() / std::max((b.position - a.position).length(), .01f);
        };
        // The less shrunk direction decides, so that it does not lose detail. At 600 picture
        // pixels over 100 on the screen the ratio is 6, log2(6 / 2.2) is about 1.4, and two
        // halvings leave 1.5.
        const float most = std::min(ratio(order[0], order[1]), ratio(order[1], order[2]));
        // Up to twice the size smooth scaling sees every pixel.
        return most <= SharpUpTo ? 0 : static_cast<int>(std::ceil(std::log2(most / SharpUpTo)));
    }

    void addCut(std::span<const int> order, SDL_Texture* texture, Vec2 low, Vec2 high) {
        // Cutting makes new corners, so the pieces share no vertices and each triangle is written
        // out with three of its own.
        cut.clear();
        for (std::size_t i = 0; i + 2 < order.size(); i += 3) {
            const auto corner = [&](std::size_t n) { return placed[static_cast<std::size_t>(order[i + n])]; };
            const Vertex triangle[3] = {corner(0), corner(1), corner(2)};
            clipper.cut(triangle, cut);
        }
        while (cutOrder.size() < cut.size()) cutOrder.push_back(static_cast<int>(cutOrder.size()));
        if (!cut.empty()) batches.add(texture, cut, std::span(cutOrder).first(cut.size()), low, high);
    }
};

Painter::Painter(SDL_Renderer* renderer) : inside_(std::make_unique<Inside>(renderer)) {}

Painter::~Painter() = default;

// The fade is not reset here; it lasts from frame to frame until setFade changes it.
void Painter::begin(const Transform& toPixels) {
    inside_->toPixels = inside_->space = toPixels;
    inside_->clipper.clear();
    // Renderers fail with what reaches many times farther than the screen.
    int width = 0, height = 0;
    SDL_GetRendererOutputSize(inside_->renderer, &width, &height);
    const float right = static_cast<float>(width) + BesideScreen, low = static_cast<float>(height) + BesideScreen;
    const Vec2 surroundings[] = {
        {-BesideScreen, -BesideScreen}, {right, -BesideScreen}, {right, low}, {-BesideScreen, low}};
    // This lowest clip stays beneath those of the nodes, so each popClip needs its pushClip. A
    // screen of 800 by 600 keeps what lies from -1000 to 1800 across and to 1600 down.
    inside_->clipper.push(surroundings, false);
    inside_->batches.resetCalls();
    SDL_SetRenderDrawBlendMode(inside_->renderer, SDL_BLENDMODE_BLEND);
}

void Painter::setSpace(const Transform& toCanvas) {
    // Starts from toPixels each time, so spaces replace one another and do not add up.
    inside_->space = inside_->toPixels * toCanvas;
}

void Painter::setFade(float fade) {
    inside_->fade = fade;
}

void Painter::pushClip(const Rect& rect, float radius) {
    inside_->outline.clear();
    addOutline(inside_->outline, rect, radius);
    // The outline is fixed in pixels now; a later setSpace does not move it. Turning or mirroring
    // keeps it convex, and the clipper accepts either direction round.
    for (Vec2& point : inside_->outline) point = inside_->space.apply(point);
    inside_->clipper.push(inside_->outline, radius > 0);
}

void Painter::popClip() {
    inside_->clipper.pop();
}

void Painter::triangles(std::span<const Vertex> vertices, std::span<const int> indices, const Sprite* sprite,
                        bool grey) {
    inside_->add(vertices, indices, sprite ? sprite->uv : Rect{}, [&]() -> std::optional<SDL_Texture*> {
        if (!sprite) return nullptr;
        const Texture& file = *sprite->texture;
        SDL_Texture* texture = file.use(inside_->renderer, grey, inside_->halvingsFor(file, indices));
        return texture ? std::optional(texture) : std::nullopt;
    });
}

void Painter::quad(const Rect& rect, const Color& color, const Sprite* sprite, const Rect& part, bool grey) {
    // `part` counts y upwards but uv downwards: y = .25 with h = .5 gives top .25 and bottom .75.
    const float left = part.x, right = part.x + part.w, top = 1 - part.y - part.h, bottom = 1 - part.y;
    const std::array<Vertex, 4> corners{{{{rect.x, rect.y}, color, {left, bottom}},
                                         {{rect.x + rect.w, rect.y}, color, {right, bottom}},
                                         {{rect.x + rect.w, rect.y + rect.h}, color, {right, top}},
                                         {{rect.x, rect.y + rect.h}, color, {left, top}}}};
    static constexpr std::array<int, 6> order{0, 1, 2, 0, 2, 3};
    triangles(corners, order, sprite, grey);
}

void Painter::picture(const Rect& wanted, const Color& color, SDL_Texture* texture) {
    // Letters are only sharp where their pixels meet those of the screen.
    Rect rect = wanted;
    const Transform& space = inside_->space;
    // Only without rotation do the sides run along the pixels, and the divisions below need scales
    // other than zero.
    if (space.b == 0 && space.c == 0 && space.a != 0 && space.d != 0) {
        const Vec2 corner = space.apply({rect.x, rect.y + rect.h});
        // The gap in pixels is carried back to units: at scale 2 a corner at 10.6 goes to 11, so
        // the rectangle moves by .2. Its size stays as it is.
        rect.x += (std::round(corner.x) - corner.x) / space.a;
        rect.y += (std::round(corner.y) - corner.y) / space.d;
    }
    const std::array<Vertex, 4> corners{{{{rect.x, rect.y}, color, {0, 1}},
                                         {{rect.x + rect.w, rect.y}, color, {1, 1}},
                                         {{rect.x + rect.w, rect.y + rect.h}, color, {1, 0}},
                                         {{rect.x, rect.y + rect.h}, color, {0, 0}}}};
    static constexpr std::array<int, 6> order{0, 1, 2, 0, 2, 3};
    inside_->add(corners, order, {0, 0, 1, 1}, [&] { return std::optional(texture); });
}

void Painter::finish() {
    inside_->batches.flush();
}

float Painter::pixelsPerUnit() const {
    const Transform& t = inside_->toPixels;
    // The root of the area scale. A flipped y axis makes the determinant negative, hence abs: 2
    // and -2 give -4, and so 2 pixels.
    return std::sqrt(std::abs(t.a * t.d - t.b * t.c));
}

SDL_Renderer* Painter::renderer() const {
    return inside_->renderer;
}

int Painter::drawCalls() const {
    return inside_->batches.calls();
}

}  // namespace engine
