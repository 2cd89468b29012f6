#include <cmath>
#include <numbers>

#include "engine/scene/node.h"
#include "engine/scene/world.h"

// Where a node lies. Sizes and places follow from the parent's, so they are worked out when somebody asks.
namespace engine {

void Node::setFrame(const Frame& frame) {
    const Vec2 before = frame_.sizeDelta;
    frame_ = frame;
    markMoved();
    if (!(before == frame.sizeDelta) && parent_) parent_->touchLayout();
}

Vec2 Node::stretch() const {
    const Vec2 share = frame_.anchorMax - frame_.anchorMin;
    if (share == Vec2{}) return {};
    // A new screen hangs nowhere yet, but everything on it must lie where it will.
    return share * (parent_ ? parent_->size() : World::instance().canvasSize());
}

Vec2 Node::size() const {
    World::instance().rebuildLayouts();
    return stretch() + frame_.sizeDelta;
}

void Node::setSize(Vec2 size) {
    const Vec2 delta = size - stretch();
    if (delta == frame_.sizeDelta) return;
    frame_.sizeDelta = delta;
    markMoved();
    if (parent_) parent_->touchLayout();
}

void Node::setOffset(Vec2 offset) {
    if (frame_.offset == offset) return;
    frame_.offset = offset;
    markMoved();
}

Vec2 Node::anchorPoint() const {
    if (!parent_) return {};
    const Vec2 anchor = frame_.anchorMin + (frame_.anchorMax - frame_.anchorMin) * frame_.pivot;
    const Vec2 fromPivot = anchor - parent_->frame_.pivot;
    return fromPivot == Vec2{} ? Vec2{} : fromPivot * parent_->size();
}

Vec2 Node::localPosition() const {
    World::instance().rebuildLayouts();
    return anchorPoint() + frame_.offset;
}

void Node::setLocalPosition(Vec2 position) {
    setOffset(position - anchorPoint());
}

const Transform& Node::worldTransform() const {
    World::instance().rebuildLayouts();
    if (worldStale_) {
        const Transform own = Transform::of(localPosition(), turn_, scale_);
        world_ = parent_ ? parent_->worldTransform() * own : own;
        worldStale_ = false;
    }
    return world_;
}

Vec2 Node::worldPosition() const {
    return worldTransform().apply({});
}

void Node::setWorldPosition(Vec2 position) {
    setLocalPosition(parent_ ? parent_->worldTransform().inverse().apply(position) : position);
}

void Node::setWorldTransform(const Transform& world) {
    const Transform own = parent_ ? parent_->worldTransform().inverse() * world : world;
    setLocalPosition({own.tx, own.ty});
    const float width = std::copysign(std::hypot(own.a, own.b), scale_.x);
    // What is flattened has no angle.
    if (width == 0) return;
    setScale(Vec2{width, own.area() / width});
    const float angle = std::atan2(own.b / width, own.a / width) * 180 / std::numbers::pi_v<float>;
    // Full turns are kept, and a rest that rounding left is no turn.
    if (const float change = std::remainder(angle - turn_, 360.f); std::abs(change) > .001f) setTurn(turn_ + change);
}

Vec2 Node::toLocal(Vec2 world) const {
    return worldTransform().inverse().apply(world);
}

Vec2 Node::toWorld(Vec2 local) const {
    return worldTransform().apply(local);
}

Rect Node::localRect() const {
    const Vec2 own = size();
    return {-frame_.pivot.x * own.x, -frame_.pivot.y * own.y, own.x, own.y};
}

void Node::setScale(Vec2 scale) {
    if (scale_ == scale) return;
    scale_ = scale;
    markMoved();
}

void Node::setTurn(float degrees) {
    if (turn_ == degrees) return;
    turn_ = degrees;
    markMoved();
}

float Node::eulerAngle() const {
    const float angle = std::fmod(turn_, 360.f);
    return angle < 0 ? angle + 360 : angle;
}

void Node::markMoved() {
    // A stale parent means stale children: nobody can know his place without asking upwards.
    if (worldStale_) return;
    worldStale_ = true;
    for (const auto& child : children_) child->markMoved();
}

}  // namespace engine
