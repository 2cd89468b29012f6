/*
 * Plays the celebration in steps: Open hides the parts, sets the tier's picture and waits 0.3
 * seconds, then celebrate starts the spinner, whose end reveals the picture. Close cancels
 * whichever step is pending and hides the parts again. Btn_Close ends the pop-up before it turns
 * the lobby to its segment tab and opens the league.
 */
#include "lobby/ladder/segment_up_ctrl.h"

#include "core/content/content_ids.h"
#include "core/content/data_manager.h"
#include "core/hub/frame_hub.h"
#include "lobby/frame/main_ctrl.h"
#include "lobby/ladder/segment_ctrl.h"
#include "progress/segment_part.h"
#include "ui/look/sprite_manager.h"
#include "ui/panels/pop_manager.h"
#include "ui/panels/ui_manager.h"
#include "ui/touch/util_button.h"

using nyFramework::ny_update;

namespace HotFixProject::Controller {

void SegmentUpCtrl::Init() {
    spinner_ = std::make_unique<ny_spineer>(child("panel/spinner"));
    Util_Button::Register(control<engine::Button>("panel/close"), [this] { Btn_Close(); });
}

void SegmentUpCtrl::Open() {
    BasePanelCtrl::Open();
    if (!spinner_) return;
    constexpr float Pause = .3f;
    DataManager::PlaySound(28_sound);
    // Before it plays it is only a heap of its parts.
    for (const char* part : {"panel/segment", "panel/spinner"}) child(part).setActive(false);
    SpriteManager::GetSegment(SegmentPart::ins().HeightSegment(), control<engine::Image>("panel/segment"));
    // Opening again during the pause would otherwise leave two celebrations waiting.
    ny_update::ClearLater(*this);
    ny_update::doLater(
        *this, [this] { celebrate(); }, Pause);
}

void SegmentUpCtrl::celebrate() {
    for (const char* part : {"panel/ani", "panel/spinner"}) child(part).setActive(true);
    // The tier's picture stays hidden until the animation has played to its end.
    spinner_->Play(
        "01", [tier = engine::Ref<engine::Node>(child("panel/segment"))] { tier->setActive(true); }, false);
}

void SegmentUpCtrl::Close() {
    ny_update::ClearLater(*this);
    if (gameObject && spinner_) {
        // Without its callback, a spinner that ends after closing can't bring the tier back into
        // view.
        spinner_->SetOnComplete({});
        child("panel/ani").setActive(false);
        child("panel/segment").setActive(false);
    }
    BasePanelCtrl::Close();
}

void SegmentUpCtrl::Btn_Close() {
    PopManager::ins().ClosePop();
    // It may have come by another way than the queue.
    Close();
    Manager::UIManager& panels = Manager::UIManager::Instance();
    panels.OnMessage<MainCtrl>(MainCtrl::ShowTab, LobbyTab::Segment);
    panels.Open<SegmentCtrl>();
}

}  // namespace HotFixProject::Controller
