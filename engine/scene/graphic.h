#pragma once

#include "engine/base/geometry.h"
#include "engine/scene/component.h"
#include "engine/scene/node.h"

namespace engine {

class Painter;

/// A component that is seen. Parents draw before their children.
class Graphic : public Component {
  public:
    virtual void draw(Painter& painter) = 0;
    /// The size that it has by itself, for layouts and for nodes without a size.
    virtual Vec2 naturalSize() const { return {}; }

    /// How far the children are drawn from their places, as on a button that sinks when it is pressed.
    virtual Vec2 childrenShift() const { return {}; }

    const Color& color() const { return color_; }
    void setColor(const Color& color) { color_ = color; }
    /// Of this element alone; children keep theirs.
    float alpha() const { return color_.a; }
    void setAlpha(float alpha) { color_.a = alpha; }
    /// Whether the pointer stops here or goes through to what lies beneath.
    bool takesHits() const { return takesHits_; }
    void setTakesHits(bool takes) { takesHits_ = takes; }

  protected:
    explicit Graphic(bool takesHits) : takesHits_(takesHits) {}

  private:
    Color color_;
    bool takesHits_;
};

}  // namespace engine
