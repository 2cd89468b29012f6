/*
 * Runs the league panel around a Ladder, which Init builds before it adds the listeners that use
 * it. Open starts the repeated call to Updata that counts the season down, and Close and Destroy
 * both stop it. Experience events move only the slider, while a new highest segment loads the list
 * again.
 */
#include "lobby/ladder/segment_ctrl.h"

#include <fmt/format.h>

#include <algorithm>

#include "account/timer_part.h"
#include "engine/elements/text.h"
#include "lobby/ladder/season_ctrl.h"
#include "progress/season_part.h"
#include "ui/panels/ui_manager.h"
#include "ui/touch/util_button.h"

using nyFramework::ny_update;

namespace HotFixProject::Controller {

void SegmentCtrl::Init() {
    const auto click = [this](const char* button, const Util_Button::Action& action) {
        Util_Button::Register(control<engine::Button>(button), action);
    };
    click("award/btn_rulse", [this] { child("rulesmenum").setActive(true); });
    click("rulesmenum/bg/close", [this] { child("rulesmenum").setActive(false); });
    click("award/btn_award", [] { Manager::UIManager::Instance().Open<SeasonCtrl>(); });

    view_ = std::make_unique<Ladder>(*gameObject,
                                     [](const SegmentPart::Tier& tier) { SegmentPart::ins().GetSegmentReword(tier); });
    AddPartListner(PartEvent::CHANGE_EXP, [this] { view_->LoadSlider(); });
    AddPartListner(PartEvent::UPDATE_USERINFO, [this] { view_->LoadSlider(); });
    AddPartListner(PartEvent::CHANGE_SEGMENT_HIGHEST, [this] { view_->LoadListView(); });
}

void SegmentCtrl::Open() {
    BasePanelCtrl::Open();
    if (gameObject) ny_update::doUpdate(*this, [this](float) { Updata(); });
}

void SegmentCtrl::Close() {
    ny_update::RemoveUpdate(*this);
    BasePanelCtrl::Close();
}

void SegmentCtrl::Destroy() {
    ny_update::RemoveUpdate(*this);
    // The ladder was built on this panel's node, so it goes before the base class destroys the
    // panel.
    view_.reset();
    BasePanelCtrl::Destroy();
}

void SegmentCtrl::OnMessage(int msgId, const engine::Data&) {
    if (msgId == ShowStart && view_) view_->showStart();
}

void SegmentCtrl::Updata() {
    constexpr std::int64_t Hour = 60, Day = 24 * Hour;
    // A season that is already over counts as 0 minutes, not as a negative time.
    const std::int64_t left =
        std::max<std::int64_t>(TimerPart::timeToSeconds(SeasonPart::ins().seasontime - TimerPart::SERVICE_TIME()), 0) /
        60;
    // The text is written only when the minute changes; the initial -1 lets the first call through
    // even at 0.
    if (std::exchange(shownMinutes_, left) == left) return;
    // 1563 minutes give "1D.2H.3M": 1563 / 1440 = 1, the remaining 123 / 60 = 2, and 1563 % 60 =
    // 3.
    control<engine::Text>("award/time").setText(fmt::format("{}D.{}H.{}M", left / Day, left % Day / Hour, left % Hour));
}

}  // namespace HotFixProject::Controller
