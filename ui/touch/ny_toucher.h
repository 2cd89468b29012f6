#pragma once

#include "engine/base/signal.h"
#include "engine/scene/component.h"
#include "engine/scene/node.h"

/// Tells what a finger does on its rectangle, in the units of the design canvas, which is 750 wide on every screen.
/// However often the device looks at the finger, a drag has one step in a frame.
class ny_toucher final : public engine::Component {
  public:
    engine::Signal<engine::Vec2> event_down;    ///< where
    engine::Signal<engine::Vec2> event_mBegin;  ///< a drag began, where
    engine::Signal<engine::Vec2> event_move;    ///< how far since the last one
    engine::Signal<engine::Vec2> event_up;      ///< a drag ended, where
    engine::Signal<> event_pUp;                 ///< the finger left the screen
    engine::Signal<> event_exit;                ///< the finger left the rectangle

    /// Where the running or last touch began.
    engine::Vec2 pressPos, beginPos, lastPos, deltaPos;
    /// The step that is told now came with the release. It is shorter than a frame's, and so no measure of speed.
    bool leaving = false;
    /// The finger lay still before it left, so it does not throw what it held.
    bool rested = false;

    /// The node's toucher; made when it has none.
    static ny_toucher& of(engine::Node& node);
    /// The screen's height in design units.
    static float ScreenH();
    /// From pixels to design units.
    static engine::Vec2 ViewToCanvas(engine::Vec2 pixels);

  protected:
    void created() override;
    void update(float seconds) override;

  private:
    void tellStep();

    engine::Vec2 now_;
    /// Seconds since the last step.
    float still_ = 0;
};
