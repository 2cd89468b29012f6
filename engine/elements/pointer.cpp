/*
 * Turns the presses, moves and releases of one pointer into events for the nodes beneath it. A
 * press finds the topmost node that catches it and then, for each kind of event, the nearest
 * ancestor that handles it; these targets stay fixed until the release, even when the pointer
 * wanders off. Moving far enough turns the press into a drag, which may take it away from a
 * button. Targets are held as Ref and tested again after events, because listeners may destroy
 * nodes or start a new press.
 */
#include "engine/elements/pointer.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/elements/controls.h"
#include "engine/elements/image.h"
#include "engine/elements/input_field.h"
#include "engine/scene/canvas.h"
#include "engine/scene/graphic.h"
#include "engine/scene/node.h"
#include "engine/scene/world.h"

namespace engine {
namespace {

// Measured in the units of the incoming positions, before scale_ is applied.
constexpr float DragThreshold = 10;

// The node must have a clip area.
bool insideClip(const Node& node, Vec2 local) {
    const Rect rect = node.localRect();
    if (!rect.contains(local)) return false;
    const float rx = std::min(node.clipArea()->radius(), rect.w / 2),
                ry = std::min(node.clipArea()->radius(), rect.h / 2);
    if (rx <= 0 || ry <= 0) return true;
    // Only a corner's quarter can still be outside.
    const Vec2 center = rect.center(), from{std::abs(local.x - center.x), std::abs(local.y - center.y)};
    // Measures from the centre of the corner's arc in units of its radius. In a 100 by 100
    // rectangle with radius 20, a point 45 from the middle both ways gives .75 and .75, a length
    // of 1.06, and so lies outside.
    const Vec2 corner{(from.x - rect.w / 2 + rx) / rx, (from.y - rect.h / 2 + ry) / ry};
    return corner.x <= 0 || corner.y <= 0 || corner.length() <= 1;
}

template <class... Controls>
bool hasOneOf(const Node& node) {
    const auto on = [](const Component* component) { return component && component->on(); };
    return (on(node.get<Controls>()) || ...);
}

bool catches(const Node& node) {
    const Graphic* graphic = node.graphic();
    if (graphic && graphic->on() && graphic->takesHits()) return true;
    if (hasOneOf<PointerHandler>(node)) return true;
    // A control's picture may let the pointer through; without a picture the control catches by itself.
    return !dynamic_cast<const Image*>(graphic) && hasOneOf<Button, Toggle, InputField>(node);
}

Node* topmost(Node& node, Vec2 place, const Canvas* group) {
    // A node with another canvas is left out here, since nodeAt goes through the shown canvases
    // one by one.
    if (!node.active() || (node.canvas() && node.canvas() != group)) return nullptr;
    // What is flattened cannot be seen, and would seem to lie under every place.
    if (node.worldTransform().area() == 0) return nullptr;
    const Vec2 local = node.toLocal(place);
    if (node.clipArea() && !insideClip(node, local)) return nullptr;
    const auto& children = node.children();
    // Children are asked before the node's own rectangle, last one first, so the upper one wins
    // and a child may be hit outside its parent unless a clip area forbids it.
    for (auto child = children.rbegin(); child != children.rend(); ++child)
        if (Node* found = topmost(**child, place, group)) return found;
    return node.localRect().contains(local) && catches(node) ? &node : nullptr;
}

using Kind = PointerHandler::Kind;

/// Buttons, toggles and inputs handle presses and clicks of themselves; in an input a drag selects.
bool handles(const Node& node, Kind kind) {
    // Whether a control is interactable is not asked here: a disabled button still becomes the
    // target, and click then does nothing with it.
    const PointerHandler* handler = node.get<PointerHandler>();
    if (handler && handler->on() && handler->handles(kind)) return true;
    if (kind == Kind::Drag) return hasOneOf<InputField>(node);
    return (kind == Kind::Down || kind == Kind::Click) && hasOneOf<Button, Toggle, InputField>(node);
}

Node* handlerOf(Node* node, Kind kind) {
    while (node && !handles(*node, kind)) node = node->parent();
    return node;
}

void raise(const Ref<Node>& node, Kind kind, const PointerEvent& event) {
    if (PointerHandler* handler = node ? node->get<PointerHandler>() : nullptr; handler && handler->on())
        handler->raise(kind, event);
}

void click(const Ref<Node>& node) {
    // The node must still exist on entry; after the button's listeners it is tested again before
    // the toggle gets its turn.
    const auto usable = [&](auto* control) { return control && control->on() && control->interactable(); };
    if (Button* button = node->get<Button>(); usable(button)) button->clicked.raise();
    if (!node) return;
    if (Toggle* toggle = node->get<Toggle>(); usable(toggle)) toggle->press();
}

void showPressed(const Ref<Node>& node, bool pressed) {
    if (Button* button = node ? node->get<Button>() : nullptr) button->setPressed(pressed);
}

}  // namespace

// --- one node's actions ----------------------------------------------------------------------------------------------

std::uint64_t PointerHandler::listen(Kind kind, Action action) {
    const auto number = static_cast<std::size_t>(kind);
    const std::uint64_t id = actions_.at(number).add(std::move(action));
    // Tells the kind too.
    return id * actions_.size() + number;
}

void PointerHandler::remove(std::uint64_t id) {
    actions_[id % actions_.size()].remove(id / actions_.size());
}

bool PointerHandler::handles(Kind kind) const {
    return !actions_.at(static_cast<std::size_t>(kind)).empty();
}

void PointerHandler::raise(Kind kind, const PointerEvent& event) {
    actions_.at(static_cast<std::size_t>(kind)).raise(event);
}

// --- finding the one who is meant ------------------------------------------------------------------------------------

PointerRouter& PointerRouter::instance() {
    static PointerRouter router;
    return router;
}

Node* PointerRouter::nodeAt(Vec2 position) const {
    // Scales the position to canvas units and moves the origin to the middle: at scale 2 on a
    // canvas 1000 wide, x 1200 becomes 100.
    const Vec2 half = World::instance().canvasSize() * .5f, place = position * (1 / scale_) - half;
    const std::vector<Canvas*>& canvases = Canvas::shown();
    // The last canvas lies on top and is asked first.
    for (auto canvas = canvases.rbegin(); canvas != canvases.rend(); ++canvas)
        if (Node* found = topmost((*canvas)->node(), place - (*canvas)->shift(), *canvas)) return found;
    return nullptr;
}

void PointerRouter::press(Vec2 position) {
    // One press at a time: another one is ignored until release or cancel.
    if (pressed_) return;
    pressed_ = true;
    dragging_ = false;
    over_ = inside_ = true;
    press_ = last_ = position;
    Node* hit = nodeAt(position);
    hit_ = hit;
    clickTarget_ = handlerOf(hit, Kind::Click);
    exitTarget_ = handlerOf(hit, Kind::Exit);
    downTarget_ = handlerOf(hit, Kind::Down);
    // The one who hears the release is the one who took the press; nobody else may be asked for it.
    if (!downTarget_) downTarget_ = clickTarget_;

    // Held as a Ref because ending the other field's input raises endEdit, whose listeners may
    // destroy this one.
    const Ref<InputField> field = clickTarget_ ? clickTarget_->get<InputField>() : nullptr;
    if (InputField* writing = InputField::active(); writing && writing != field.get()) writing->unfocus();
    if (field && field->on() && field->interactable()) {
        field->focus();
        // Must follow focus, which puts the cursor at the end of the text.
        field->placeCursor(field->node().toLocal(toCanvas(position)), false);
    }
    showPressed(clickTarget_, true);
    raise(downTarget_, Kind::Down, {position, press_, {}});
}

Vec2 PointerRouter::toCanvas(Vec2 position) const {
    return position * (1 / scale_) - World::instance().canvasSize() * .5f;
}

void PointerRouter::move(Vec2 position) {
    if (!pressed_ || position == last_) return;
    if (!dragging_ && (position - press_).length() > DragThreshold) beginDrag(position);
    // The step counts from the last move, not from the press: pressed at 0 and moved to 6 and then
    // 12, the drag begins with a step of 6.
    const Vec2 step = position - std::exchange(last_, position);
    if (dragging_) {
        raise(dragTarget_, Kind::Drag, {position, press_, step});
        InputField* field = dragTarget_ ? dragTarget_->get<InputField>() : nullptr;
        // Passing true leaves the anchor where the press put it, so the text between is selected.
        if (field && field->focused()) field->placeCursor(field->node().toLocal(toCanvas(position)), true);
    }
    Node* under = nodeAt(position);
    // What lies under the pointer may be a child of the target, so its nearest click handler is
    // compared.
    const bool over = clickTarget_ && handlerOf(under, Kind::Click) == clickTarget_.get();
    if (over != std::exchange(over_, over)) showPressed(clickTarget_, over);
    const bool inside = exitTarget_ && handlerOf(under, Kind::Exit) == exitTarget_.get();
    // Raised on leaving only; coming back sets inside_ again, so a second leaving is heard too.
    if (std::exchange(inside_, inside) && !inside) raise(exitTarget_, Kind::Exit, {position, press_, {}});
}

void PointerRouter::beginDrag(Vec2 position) {
    dragTarget_ = handlerOf(hit_.get(), Kind::Drag);
    // A node that listens only to the beginning of drags serves when nobody handles the drag
    // itself. With neither, the press stays an ordinary one and may still end in a click.
    if (!dragTarget_) dragTarget_ = handlerOf(hit_.get(), Kind::DragBegin);
    if (!dragTarget_) return;
    dragging_ = true;
    if (!(dragTarget_ == clickTarget_)) {
        // A list took the finger away from the button: it is let go and not clicked.
        showPressed(clickTarget_, false);
        if (!(dragTarget_ == downTarget_)) {
            // Emptied before raising, so that letGo does not send a second Up. A drag target that
            // also took the press keeps it and hears Up at the release.
            const Ref<Node> letGo = std::exchange(downTarget_, nullptr);
            raise(letGo, Kind::Up, {position, press_, {}});
        }
        clickTarget_ = nullptr;
    }
    raise(dragTarget_, Kind::DragBegin, {position, press_, {}});
}

void PointerRouter::release(Vec2 position) {
    if (!pressed_) return;
    // The last stretch counts as a move, so it can still begin a drag and take the click away.
    move(position);
    letGo(position, clickTarget_ && handlerOf(nodeAt(position), Kind::Click) == clickTarget_.get());
}

void PointerRouter::cancel() {
    // Up and DragEnd are still raised, so nobody is left waiting; only the click is dropped.
    if (pressed_) letGo(last_, false);
}

void PointerRouter::letGo(Vec2 position, bool clicks) {
    const PointerEvent event{position, press_, {}};
    // Copies outlive the clearing below. Events then follow in a fixed order: Up, Click, the
    // control's own reaction, DragEnd.
    const Ref<Node> down = downTarget_, clicked = clickTarget_, dragged = dragging_ ? dragTarget_ : Ref<Node>();
    // Forgotten first: whoever hears of it may press anew.
    pressed_ = dragging_ = false;
    hit_ = downTarget_ = clickTarget_ = dragTarget_ = exitTarget_ = nullptr;
    showPressed(clicked, false);
    raise(down, Kind::Up, event);
    // Hearing the release, it may have hidden or destroyed itself.
    if (clicks && clicked && clicked->shown()) {
        raise(clicked, Kind::Click, event);
        if (clicked) click(clicked);
    }
    raise(dragged, Kind::DragEnd, event);
}

}  // namespace engine
