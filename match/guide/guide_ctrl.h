#pragma once

#include <functional>
#include <string>
#include <vector>

#include "board/rules/cells.h"
#include "core/hub/frame_hub.h"
#include "engine/base/signal.h"
#include "engine/elements/image.h"
#include "ui/panels/base_panel_ctrl.h"

namespace HotFixProject::Controller {

/// Lies over the screen and shows the player what he can do: a hand, a bubble that speaks to him, and a blocker that
/// keeps his touches from everything else.
class GuideCtrl final : public BasePanelCtrl {
  public:
    static constexpr const char* ClassName = "GuideCtrl";

    void Init() override;
    void Open() override;
    void Close() override;
    /// Hides hand and bubbles, and forgets what was pointed at. The blocker stays as it is.
    void Reset();

    /// While the player is busy with something else nothing of it is seen, and it comes back by itself.
    void HideWhile(std::function<bool()> busy);
    void SetAlpha(float a);
    /// Whether touches may be kept from the screen below.
    void SetToucher(bool on);

    /// The bubble of a step of the tutorial; none for a number without one.
    void ShowTips(int step);
    /// Any text, in a bubble on the left or the right, so high above the middle.
    void ShowTips(const std::string& text, bool left, float y);

    /// The hand taps on a control, wherever that moves. A touch there is told to `click` and does not reach the
    /// control; `mask` keeps all other touches from the screen below as well.
    void CheckClick(engine::Node& target, std::function<void()> click, bool mask);
    /// The hand drags from one place to the other, again and again.
    void PlayDrag(engine::Vec2 from, engine::Vec2 to, float time);
    /// The hand shows how two tiles are swapped, until the player has done so: nothing else can be moved. He may begin
    /// with either of them, or with the first one only.
    void CheckMoveStar(::Game::cell a, ::Game::cell b, bool fromBoth, std::function<void()> finish);

    /// Where a cell of the board lies on a match's screen, seen from its middle.
    static engine::Vec2 placeOf(::Game::cell at);

  private:
    void giveWay();
    void play_touch();
    void loop(float seconds, std::function<void(float)> step);
    void type(engine::Node& bubble, const std::string& text);

    engine::Ref<engine::Node> toucher, hand, touchTarget, tips;
    engine::Ref<engine::Image> picture_;
    /// The touches of a swap that is waited for.
    std::vector<engine::Hearing> swipe_;
    std::function<bool()> busy_ = [] { return false; };
    nyFramework::Timers moving_, typing_;
};

}  // namespace HotFixProject::Controller
