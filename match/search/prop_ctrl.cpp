/*
 * Ties the prop panel to the match, the balance and the lobby. Init builds the view and subscribes
 * to the events that OnPartEvent passes on to it, and a prop that is started there goes to
 * MatchPart. Both ways back run ReturnEvent, so the lobby catches up on what had to wait.
 */
#include "match/search/prop_ctrl.h"

#include "core/tools/loger.h"
#include "economy/owned/economy_link.h"
#include "match/search/match_part.h"
#include "progress/segment_part.h"
#include "progress/unlock_part.h"
#include "ui/touch/util_button.h"

namespace HotFixProject::Controller {

void PropCtrl::Init() {
    ScreenCtrl::Init();
    constexpr PropPanel::Margins UnderTheBar{.top = 120, .cards = 25};
    view_ =
        std::make_unique<PropPanel>(*gameObject, UnderTheBar, [](int prop) { MatchPart::ins().StartWithProp(prop); });
    Util_Button::Register(control<engine::Button>("BuySuccessful/btn_cancel"),
                          [this] { child("BuySuccessful").setActive(false); });
    // Subscribed only after view_ exists, since OnPartEvent uses it unchecked.
    for (const PartEvent e :
         {PartEvent::CHANGE_PROP, PartEvent::CHANGE_COIN, PartEvent::CHANGE_DIAMOND, PartEvent::UPDATE_USERINFO})
        AddPartListner(e, {});
    Loger::Debug("==========PropCtrl.buildView");
    view_->BuildView();
}

void PropCtrl::Open() {
    Loger::Debug("========= PropCtrl.Open");
    ScreenCtrl::Open();
    if (view_) view_->forget();
}

void PropCtrl::Destroy() {
    ScreenCtrl::Destroy();
    view_.reset();
}

void PropCtrl::OnMessage(int msgId, const engine::Data&) {
    // From the bar's way back, which then closes the panel.
    if (msgId == 1) ReturnEvent();
}

void PropCtrl::Escape() {
    // While the player is being guided, this way out does nothing.
    if (EconomyLink::instance().isGuided()) return;
    ReturnEvent();
    Close();
}

void PropCtrl::ReturnEvent() {
    SegmentPart::ins().ManagePopPanelOpen();
    UnLockPart::ins().PlayLockAnimation();
}

void PropCtrl::OnPartEvent(PartEvent e, const engine::Data& data) {
    if (e != PartEvent::CHANGE_PROP) return view_->ChangeBalance();
    // An event with an id refreshes that one prop; without an id the whole list is built anew.
    data.integer() ? view_->ChangePropState(static_cast<int>(*data.integer())) : view_->BuildView();
}

}  // namespace HotFixProject::Controller
