#pragma once

#include <functional>

#include "engine/elements/image.h"
#include "ui/panels/base_panel_ctrl.h"

namespace HotFixProject::Controller {

/// A hand that lies over the screen and shows the player what he can do.
class GuideCtrl final : public BasePanelCtrl {
  public:
    void Init() override;
    void Close() override;
    /// Hides the hand and forgets what it pointed at.
    void Reset();

    void SetAlpha(float a);
    /// The hand taps on a control, wherever that moves. A touch there is told to `click` and does not reach the
    /// control; `mask` keeps all other touches from the screen below as well.
    void CheckClick(engine::Node& target, std::function<void()> click, bool mask);
    /// The hand drags from one place to the other, again and again, and all touches reach the screen below.
    void PlayDrag(engine::Vec2 from, engine::Vec2 to, float time);

  private:
    void play_touch();
    void loop(float seconds, std::function<void(float)> step);

    engine::Ref<engine::Node> toucher, hand, touchTarget;
    engine::Ref<engine::Image> picture_;
};

}  // namespace HotFixProject::Controller
