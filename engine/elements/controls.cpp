/*
 * Keeps the state behind buttons, toggles and scrolling areas and tells listeners when it changes.
 * A button passes its state on to the Image on the same node, which draws it. Both setters of a
 * toggle end in one routine, which also switches off the rest of its group. A scrolling area
 * compares positions in its update instead of being told of moves.
 */
#include "engine/elements/controls.h"

#include "engine/elements/image.h"

namespace engine {
namespace {

/// The top of the template copy to which a node belongs.
const Node& templateOf(const Node& node) {
    // Without a TemplateRoot above it a node belongs to its topmost ancestor, so toggles outside
    // templates group across their whole tree.
    const Node* top = &node;
    while (top->parent() && !top->get<TemplateRoot>()) top = top->parent();
    return *top;
}

}  // namespace

// --- button ----------------------------------------------------------------------------------------------------------

void Button::setInteractable(bool interactable) {
    interactable_ = interactable;
    if (Image* image = node().get<Image>()) image->setGrey(!interactable);
}

void Button::setPressed(bool pressed) {
    Image* image = node().get<Image>();
    // Letting go passes even if the button was disabled in the meantime; otherwise it would stay
    // sunk.
    if (image && (interactable_ || !pressed)) image->setPressed(pressed);
}

std::unique_ptr<Component> Button::copy() const {
    auto twin = std::make_unique<Button>();
    twin->interactable_ = interactable_;
    return twin;
}

// --- toggle ----------------------------------------------------------------------------------------------------------

void Toggle::press() {
    if (group_.empty() || !isOn_) setIsOn(!isOn_);
}

void Toggle::setIsOn(bool on) {
    change(on, false);
}

void Toggle::setIsOnSilently(bool on) {
    change(on, true);
}

void Toggle::change(bool on, bool silent) {
    if (isOn_ == on) return;
    isOn_ = on;
    const Ref<Toggle> self = this;
    if (on && !group_.empty()) {
        // Templates may be nested, so each toggle found below is compared by its own top as well.
        const Node& top = templateOf(node());
        for (Toggle* other : top.collect<Toggle>(true))
            if (other != this && other->group_ == group_ && other->isOn_ && &templateOf(other->node()) == &top) {
                other->isOn_ = false;
                if (!silent) other->changed.raise(false);
            }
    }
    // Whoever heard that may have changed or destroyed this one.
    if (!silent && self && isOn_ == on) changed.raise(on);
}

std::unique_ptr<Component> Toggle::copy() const {
    auto twin = std::make_unique<Toggle>(group_, isOn_);
    twin->interactable_ = interactable_;
    return twin;
}

// --- scrolling -------------------------------------------------------------------------------------------------------

void ScrollRect::update(float) {
    if (!content) return;
    const Vec2 now = content->localPosition();
    if (now == last_) return;
    // Stored before raising, so that a listener that moves the content again is reported at the
    // next update.
    last_ = now;
    valueChanged.raise(now);
}

std::unique_ptr<Component> ScrollRect::copy() const {
    auto twin = std::make_unique<ScrollRect>();
    // These still point at the original's nodes until relink exchanges them.
    twin->content = content;
    twin->viewport = viewport;
    twin->horizontal = horizontal;
    twin->vertical = vertical;
    twin->last_ = last_;
    return twin;
}

void ScrollRect::relink(const Twin& twin) {
    content = twin(content);
    viewport = twin(viewport);
}

}  // namespace engine
