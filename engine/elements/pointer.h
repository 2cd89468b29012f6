#pragma once

#include <array>
#include <functional>
#include <memory>
#include <vector>

#include "engine/base/geometry.h"
#include "engine/base/signal.h"
#include "engine/scene/component.h"

namespace engine {

/// Positions are pixels from the lower left corner of the client's screen, y up.
struct PointerEvent {
    Vec2 position, press;
    /// Since the last event; only drag steps have one.
    Vec2 delta;
};

/// Hears the pointer on its node. A node with one catches over its whole rectangle, beneath its children.
class PointerHandler : public Component {
  public:
    using Action = std::function<void(const PointerEvent&)>;
    enum class Kind { Down, Up, Exit, DragBegin, Drag, DragEnd, Click, Count };

    /// All actions of a kind run in the order added.
    std::uint64_t listen(Kind kind, Action action);
    void remove(std::uint64_t id);
    bool handles(Kind kind) const;
    void raise(Kind kind, const PointerEvent& event);

  private:
    std::array<Signal<const PointerEvent&>, static_cast<std::size_t>(Kind::Count)> actions_;
};

/// Finds what lies under the pointer and sends it there.
class PointerRouter {
  public:
    static PointerRouter& instance();

    void press(Vec2 position);
    void move(Vec2 position);
    void release(Vec2 position);
    /// Lets go without a click, as when the window is hidden.
    void cancel();
    /// The topmost node at a position that takes hits.
    Node* nodeAt(Vec2 position) const;

    /// Pixels per canvas unit, set by the window.
    void setScale(float pixelsPerUnit) { scale_ = pixelsPerUnit; }
    float scale() const { return scale_; }

  private:
    Vec2 toCanvas(Vec2 position) const;
    void beginDrag(Vec2 position);
    /// Ends the press; `clicks` when it may be a click.
    void letGo(Vec2 position, bool clicks);

    Ref<Node> hit_, downTarget_, clickTarget_, dragTarget_, exitTarget_;
    Vec2 press_, last_;
    float scale_ = 1;
    /// `over_`: the finger is on the button that it pressed; `inside_`: on the one who hears when it leaves.
    bool pressed_ = false, dragging_ = false, over_ = false, inside_ = false;
};

}  // namespace engine
