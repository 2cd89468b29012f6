/*
 * Draws a picture, a plain rectangle or a cushion, whole or partly filled, and keeps the state
 * that decides between them. Drawing takes one of four ways: a cached mesh for boxes and rounded
 * corners, a fan for radial fillings, nine pieces for sliced pictures and a single quad otherwise.
 * The cached mesh is checked against size, pivot, scale and colour only, so a setter of anything
 * else that shapes it must drop it. A box on a button also looks at the button's ButtonLook
 * children, since one of them may be shown in its place.
 */
#include "engine/elements/image.h"

#include <algorithm>
#include <numbers>

#include "engine/drawing/painter.h"
#include "engine/elements/box_mesh.h"
#include "engine/elements/button_look.h"
#include "engine/elements/controls.h"

namespace engine {
namespace {

constexpr float PictureSinks = 5;
constexpr Color PressedShade{.88f, .84f, .9f, 1};

/// Of a button's own box and its other looks one is seen: the uppermost that is shown.
const Node& seenInPlaceOf(const Node& box) {
    // A look finds its button in its parent, so it must never be the top of a tree.
    const Node& button = box.get<ButtonLook>() ? *box.parent() : box;
    if (!button.get<Button>()) return box;
    // Later children lie above earlier ones, hence the search from the end.
    const auto look = std::find_if(button.children().rbegin(), button.children().rend(), [](const auto& child) {
        return child->active() && child->template get<ButtonLook>();
    });
    return look == button.children().rend() ? button : **look;
}

}  // namespace

/// What was drawn last, and for which size, scale and state; copies share it.
struct Image::Drawn {
    Mesh mesh;
    Vec2 size, pivot;
    float pixelsPerUnit = 0;
    Color color;
};

Image::Image() : Graphic(true) {}

Image::~Image() = default;

void Image::setSprite(SpritePtr sprite) {
    sprite_ = std::move(sprite);
    drawn_.reset();
}

void Image::setNativeSize() {
    if (sprite_) node().setSize(sprite_->size);
}

void Image::setBox(const Box& box) {
    // An equal box keeps the mesh, so repeating the same pressed state costs no rebuild.
    if (box_ && *box_ == box) return;
    box_ = std::make_unique<Box>(box);
    drawn_.reset();
}

void Image::setRadius(float radius) {
    radius_ = radius;
    drawn_.reset();
}

void Image::setSlices(float left, float top, float right, float bottom) {
    // Slices are worked out anew at each drawing, so there is no mesh to drop here.
    slices_ = {left, top, right, bottom};
}

void Image::setFill(Fill fill, float amount, bool fromEnd) {
    fill_ = fill;
    fromEnd_ = fromEnd;
    setFillAmount(amount);
}

void Image::setFillAmount(float amount) {
    fillAmount_ = std::clamp(amount, 0.f, 1.f);
}

void Image::setGrey(bool grey) {
    if (grey_ == grey) return;
    grey_ = grey;
    drawn_.reset();
}

void Image::setPressed(bool pressed) {
    // Only a picture sinks by this flag; a box carries its own pressed state, which goes through
    // setBox so that the mesh is rebuilt.
    sunk_ = pressed && sprite_;
    if (!box_) return;
    Box box = *box_;
    box.pressed = pressed;
    setBox(box);
}

Vec2 Image::naturalSize() const {
    return sprite_ ? sprite_->size : Vec2{};
}

Vec2 Image::childrenShift() const {
    // The button has moved them already.
    if (node().get<ButtonLook>()) return {};
    if (box_) return box_->pressed ? Vec2{0, -sunkBy(*box_)} : Vec2{};
    return {0, sunk_ ? -PictureSinks : 0};
}

std::unique_ptr<Component> Image::copy() const {
    auto twin = std::make_unique<Image>();
    twin->setColor(color());
    twin->setTakesHits(takesHits());
    twin->sprite_ = sprite_;
    if (box_) twin->box_ = std::make_unique<Box>(*box_);
    // Sharing holds because a stored Drawn is not altered: drawMesh fills a new one and swaps the
    // pointer.
    twin->drawn_ = drawn_;
    twin->radius_ = radius_;
    twin->slices_ = slices_;
    twin->fill_ = fill_;
    twin->fillAmount_ = fillAmount_;
    twin->fromEnd_ = fromEnd_;
    twin->grey_ = grey_;
    twin->plain_ = plain_;
    return twin;
}

void Image::draw(Painter& painter) {
    if (color().a <= 0 || (!plain_ && !sprite_ && !box_)) return;
    Rect rect = node().localRect();
    if (rect.empty()) return;
    if (box_ && &seenInPlaceOf(node()) != &node()) return;
    if (box_ && node().get<ButtonLook>()) {
        // A press reaches only the button's own Image, so the look takes the state over here. The
        // button must have a box too. As its child, the look has already been shifted down with
        // it; taking that shift back keeps it from sinking twice, since its own mesh lowers the
        // face.
        const Image& button = node().parent()->need<Image>();
        if (box_->pressed != button.box_->pressed) setPressed(button.box_->pressed);
        rect.y -= button.childrenShift().y;
    }
    // Box and radius come first, so a rounded picture with a radial filling is drawn whole.
    if (box_ || radius_ > 0)
        drawMesh(painter, rect);
    else if (fill_ == Fill::Radial)
        drawRadial(painter, rect);
    else if (sprite_ && slices_ != std::array<float, 4>{})
        drawSlices(painter, rect);
    else
        drawPart(painter, rect, filledPart());
}

/// The part of the rectangle that a straight filling leaves, from 0 to 1 and y up.
Rect Image::filledPart() const {
    // A horizontal filling of .25 gives x 0 and width .25, or x .75 when it starts from the end.
    const float rest = 1 - fillAmount_;
    if (fill_ == Fill::Horizontal) return {fromEnd_ ? rest : 0, 0, fillAmount_, 1};
    if (fill_ == Fill::Vertical) return {0, fromEnd_ ? rest : 0, 1, fillAmount_};
    return {0, 0, 1, 1};
}

void Image::drawPart(Painter& painter, const Rect& rect, const Rect& part) const {
    // The same part cuts both the rectangle and the sprite, so a filling uncovers the picture
    // instead of squeezing it.
    const Rect piece{rect.x + part.x * rect.w, rect.y + part.y * rect.h - (sunk_ ? PictureSinks : 0), part.w * rect.w,
                     part.h * rect.h};
    painter.quad(piece, sunk_ ? color() * PressedShade : color(), sprite_.get(), part, grey_);
}

void Image::drawMesh(Painter& painter, const Rect& rect) {
    const float pixels = painter.pixelsPerUnit();
    const Vec2 size{rect.w, rect.h}, pivot = node().pivot();
    // The scale counts because the soft edge is one pixel wide, 1 / pixels in units.
    if (!drawn_ || !(drawn_->size == size) || !(drawn_->pivot == pivot) || drawn_->pixelsPerUnit != pixels ||
        !(drawn_->color == color())) {
        auto drawn = std::make_shared<Drawn>(Drawn{{}, size, pivot, pixels, color()});
        if (box_) {
            Box box = *box_;
            // Grey boxes change to another look without stitches and shine but keep their shape
            // and pressed state.
            if (grey_) box = {"mute", box.radius, box.lip, false, false, box.pressed, box.shadow};
            drawn->mesh = makeBoxMesh(box, rect, 1 / pixels);
            for (Vertex& vertex : drawn->mesh.vertices) vertex.color = vertex.color * color();
        } else {
            addRoundRect(drawn->mesh, rect, radius_, {color(), color()}, 1 / pixels);
            // Positions grow upwards and texture rows downwards, so the bottom edge gets 1.
            for (Vertex& vertex : drawn->mesh.vertices)
                vertex.uv = {(vertex.position.x - rect.x) / rect.w, 1 - (vertex.position.y - rect.y) / rect.h};
        }
        drawn_ = std::move(drawn);
    }
    // A straight filling is a clip around the finished mesh, so a moving bar needs no rebuild.
    const bool whole = fillAmount_ >= 1 || fill_ == Fill::None || fill_ == Fill::Radial;
    const Rect part = filledPart();
    if (!whole)
        painter.pushClip({rect.x + part.x * rect.w, rect.y + part.y * rect.h, part.w * rect.w, part.h * rect.h}, 0);
    painter.triangles(drawn_->mesh.vertices, drawn_->mesh.indices, box_ ? nullptr : sprite_.get(), grey_);
    if (!whole) painter.popClip();
}

void Image::drawSlices(Painter& painter, const Rect& rect) const {
    // Borders in units; where they do not fit they shrink together.
    const auto cuts = [](float low, float high, float length, float natural) {
        // Two borders of 20 on a length of 30 shrink by .75 to 15 each, which leaves the middle
        // empty. The cuts in the sprite do not shrink: with a natural size of 100 they stay at .2
        // and .8. The small minimum avoids dividing by zero when there are no borders.
        const float shrink = std::min(1.f, length / std::max(low + high, .001f));
        return std::array<std::array<float, 4>, 2>{
            {{0, low * shrink / length, 1 - high * shrink / length, 1}, {0, low / natural, 1 - high / natural, 1}}};
    };
    const auto [left, top, right, bottom] = slices_;
    const auto [x, u] = cuts(left, right, rect.w, sprite_->size.x);
    // Bottom goes in as the low side because y runs up.
    const auto [y, v] = cuts(bottom, top, rect.h, sprite_->size.y);
    for (std::size_t i = 0; i < 3; ++i)
        for (std::size_t j = 0; j < 3; ++j) {
            const Rect piece{rect.x + x[i] * rect.w, rect.y + y[j] * rect.h, (x[i + 1] - x[i]) * rect.w,
                             (y[j + 1] - y[j]) * rect.h};
            painter.quad(piece, color(), sprite_.get(), {u[i], v[j], u[i + 1] - u[i], v[j + 1] - v[j]}, grey_);
        }
}

void Image::drawRadial(Painter& painter, const Rect& rect) const {
    // Clockwise from the top: the points where the ray meets the rectangle, and the corners between.
    constexpr float fullTurn = 2 * std::numbers::pi_v<float>;
    constexpr int steps = 32;
    std::array<Vertex, steps + 2> vertices;
    std::array<int, 3 * steps> indices;
    const auto vertexAt = [&](Vec2 part) {
        return Vertex{{rect.x + part.x * rect.w, rect.y + part.y * rect.h}, color(), {part.x, 1 - part.y}};
    };
    vertices[0] = vertexAt({.5f, .5f});
    for (int i = 0; i <= steps; ++i) {
        // The same rays whatever the filling, so that four of them meet the corners.
        const float turn = std::min(static_cast<float>(i) / steps, fillAmount_);
        const float angle = fullTurn * turn * (fromEnd_ ? -1 : 1);
        const Vec2 ray{std::sin(angle), std::cos(angle)};
        // Stretches the ray until its longer side is .5, the distance from the centre to the edge;
        // at an eighth of a turn it ends exactly in a corner.
        const float reach = .5f / std::max(std::abs(ray.x), std::abs(ray.y));
        vertices[static_cast<std::size_t>(i) + 1] = vertexAt(Vec2{.5f, .5f} + ray * reach);
    }
    // Each triangle joins the centre, vertex 0, to two neighbours on the rim; the last one uses
    // vertex 33, the end of the array.
    for (int i = 0; i < steps; ++i) {
        const std::size_t at = 3 * static_cast<std::size_t>(i);
        indices[at] = 0;
        indices[at + 1] = i + 1;
        indices[at + 2] = i + 2;
    }
    painter.triangles(vertices, indices, sprite_.get(), grey_);
}

}  // namespace engine
