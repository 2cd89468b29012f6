/*
 * Keeps a list of the enabled canvases and decides which of two canvases or nodes is drawn first.
 * A canvas's order decides, and equal orders fall back on the place in the tree. enabled and
 * disabled keep the list, and shown sorts it at each call, since orders in the tree can change in
 * between.
 */
#include "engine/scene/canvas.h"

#include <algorithm>

#include "engine/scene/node.h"

namespace engine {
namespace {

std::vector<Canvas*>& all() {
    static std::vector<Canvas*> canvases;
    return canvases;
}

/// Whether `a` comes before `b` when the tree is walked from the top.
bool standsBefore(const Node* a, const Node* b) {
    const auto depth = [](const Node* node) {
        int steps = 0;
        for (; node; node = node->parent()) ++steps;
        return steps;
    };
    const int da = depth(a), db = depth(b);
    const Node *x = a, *y = b;
    // Brings both to the same depth: with depths 5 and 3, `x` climbs two steps.
    for (int i = da; i > db; --i) x = x->parent();
    for (int i = db; i > da; --i) y = y->parent();
    // They met, so one stands above the other, and the upper one comes first.
    if (x == y) return da < db;
    while (x->parent() != y->parent()) {
        x = x->parent();
        y = y->parent();
    }
    return x->siblingIndex() < y->siblingIndex();
}

bool comesBefore(const Canvas* a, const Canvas* b) {
    return a->order() != b->order() ? a->order() < b->order() : a != b && standsBefore(&a->node(), &b->node());
}

}  // namespace

void Canvas::enabled() {
    all().push_back(this);
}

void Canvas::disabled() {
    std::erase(all(), this);
}

Vec2 Canvas::shift() const {
    // The nearest canvas with a camera wins, beginning at the own node. A camera at (100, 0) gives
    // (-100, 0).
    for (const Node* above = &node(); above; above = above->parent())
        if (const Canvas* canvas = above->canvas(); canvas && canvas->camera)
            return canvas->camera->localPosition() * -1;
    return {};
}

const Canvas* Canvas::of(const Node& node) {
    const Node* above = &node;
    while (above && !above->canvas()) above = above->parent();
    return above ? above->canvas() : nullptr;
}

bool Canvas::isBelow(const Node& a, const Node& b) {
    const Canvas *first = of(a), *second = of(b);
    if (first && second && first != second) return comesBefore(first, second);
    // When just one of them is on a canvas, neither is below the other.
    return first == second && &a != &b && standsBefore(&a, &b);
}

const std::vector<Canvas*>& Canvas::shown() {
    std::sort(all().begin(), all().end(), comesBefore);
    return all();
}

std::unique_ptr<Component> Canvas::copy() const {
    auto twin = std::make_unique<Canvas>(order_);
    // Still the original's camera; relink exchanges it for its twin.
    twin->camera = camera;
    return twin;
}

std::unique_ptr<Component> ClipArea::copy() const {
    return std::make_unique<ClipArea>(radius_);
}

}  // namespace engine
