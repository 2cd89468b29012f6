/*
 * Walks the node tree of each shown canvas, parents before children, and paints it. Hidden nodes
 * that are to fade away wait in a list shared by the whole file; they are drawn after the tree of
 * their canvas, so they lie above it but below later canvases. Each drawWorld call first moves
 * that list on by one step, so it belongs once in a frame.
 */
#include "engine/drawing/draw_world.h"

#include <algorithm>
#include <vector>

#include "engine/drawing/painter.h"
#include "engine/scene/canvas.h"
#include "engine/scene/graphic.h"
#include "engine/scene/node.h"
#include "engine/scene/world.h"

namespace engine {
namespace {

struct Leaving {
    Ref<Node> node;
    float seconds, scale, time = 0;
};
std::vector<Leaving> leaving;

/// Whether the node itself is shown is decided above it.
void drawShown(Painter& painter, const Node& node, const Transform& camera, const Canvas* group) {
    Graphic* graphic = node.graphic();
    const bool draws = graphic && graphic->on();
    const ClipArea* clip = node.clipArea();
    // Both the graphic and the clip use this space, and children replace it with their own.
    if (draws || clip) painter.setSpace(camera * node.worldTransform());
    if (draws) graphic->draw(painter);
    // Leaves before pushClip, so there is no clip to pop.
    if (clip && node.localRect().empty()) return;
    if (clip) painter.pushClip(node.localRect(), clip->radius());
    Transform below = camera;
    // The difference of two points turns and scales the shift but drops the node's position. At
    // scale 2 and x = 100, a shift of 3 gives 106 - 100 = 6.
    if (const Vec2 shift = draws ? graphic->childrenShift() : Vec2{}; !(shift == Vec2{})) {
        const Transform& world = node.worldTransform();
        const Vec2 moved = world.apply(shift) - world.apply({});
        below = camera * Transform{1, 0, 0, 1, moved.x, moved.y};
    }
    // A child with another canvas is left out, as drawWorld starts a separate walk for each shown
    // canvas.
    for (const auto& child : node.children())
        if (child->active() && (!child->canvas() || child->canvas() == group)) drawShown(painter, *child, below, group);
    if (clip) painter.popClip();
}

void drawLeavingOn(Painter& painter, const Canvas& canvas, const Transform& camera) {
    for (const Leaving& gone : leaving) {
        if (Canvas::of(*gone.node) != &canvas) continue;
        const float way = gone.time / gone.seconds, scale = 1 + (gone.scale - 1) * way;
        const Vec2 middle = gone.node->worldTransform().apply({});
        painter.setFade(1 - way);
        // Scales about the node's own origin: with middle 100 and scale .9, 100 * .9 + 10 is 100
        // again.
        drawShown(painter, *gone.node,
                  camera * Transform{scale, 0, 0, scale, middle.x * (1 - scale), middle.y * (1 - scale)}, &canvas);
        painter.setFade(1);
    }
}

/// A long frame must not swallow the whole way.
void advanceLeaving() {
    constexpr float LongestStep = 1 / 30.f;
    for (Leaving& gone : leaving) gone.time += std::min(World::instance().frameTime(), LongestStep);
    std::erase_if(leaving, [](const Leaving& gone) {
        // A node that is active again is painted by the normal walk and would otherwise appear
        // twice.
        const Node* node = gone.node.get();
        return gone.time >= gone.seconds || !node || node->active() || !node->parent() || !node->parent()->shown();
    });
}

}  // namespace

void drawWorld(Painter& painter) {
    advanceLeaving();
    for (const Canvas* canvas : Canvas::shown()) {
        const Vec2 shift = canvas->shift();
        const Transform camera{1, 0, 0, 1, shift.x, shift.y};
        drawShown(painter, canvas->node(), camera, canvas);
        drawLeavingOn(painter, *canvas, camera);
    }
}

void drawLeaving(Node& node, float seconds, float scale) {
    leaving.push_back({node, seconds, scale});
}

}  // namespace engine
