#pragma once

#include <memory>
#include <vector>

#include "engine/base/geometry.h"
#include "engine/scene/component.h"

namespace engine {

/// The nodes below it are drawn and touched as one group. Groups follow their order, equal ones the tree.
class Canvas final : public Component {
  public:
    explicit Canvas(int order = 0) : order_(order) {}
    int order() const { return order_; }
    /// How far the camera has moved everything.
    Vec2 shift() const;
    /// The one that the node is drawn on; none outside of all.
    static const Canvas* of(const Node& node);
    /// Whether `a` is drawn before `b`, and so lies below it wherever both are.
    static bool isBelow(const Node& a, const Node& b);
    /// All shown canvases, in the order of drawing.
    static const std::vector<Canvas*>& shown();
    /// Moves everything on this canvas the other way, and on the canvases below it that have no camera of their own.
    Ref<Node> camera;
    std::unique_ptr<Component> copy() const override;
    void relink(const Twin& twin) override { camera = twin(camera); }

  protected:
    void enabled() override;
    void disabled() override;

  private:
    const int order_;
};

/// Cuts the children of its node, and their touches.
class ClipArea final : public Component {
  public:
    explicit ClipArea(float radius = 0) : radius_(radius) {}
    float radius() const { return radius_; }
    std::unique_ptr<Component> copy() const override;

  private:
    float radius_;
};

}  // namespace engine
