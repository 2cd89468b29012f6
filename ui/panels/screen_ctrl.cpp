#include "ui/panels/screen_ctrl.h"

namespace HotFixProject::Controller {

void ScreenCtrl::Init() {
    balances_ = std::make_unique<BalanceBar>(child("UpMenu"), true, info().className);
    for (const PartEvent e : {PartEvent::UPDATE_USERINFO, PartEvent::CHANGE_COIN, PartEvent::CHANGE_DIAMOND})
        AddPartListner(e, {});
}

void ScreenCtrl::Destroy() {
    balances_.reset();
    ClosableCtrl::Destroy();
}

void ScreenCtrl::OnPartEvent(PartEvent e, const engine::Data&) {
    if (!balances_) return;
    if (e == PartEvent::CHANGE_COIN) balances_->ChangeCoin();
    if (e == PartEvent::CHANGE_DIAMOND) balances_->ChangeDiamond();
    if (e == PartEvent::UPDATE_USERINFO) {
        balances_->SetCoin();
        balances_->SetDiamond();
    }
}

}  // namespace HotFixProject::Controller
