/*
 * Gives the panel a balance bar and drops it before the view whose labels it uses.
 */
#include "ui/panels/screen_ctrl.h"

namespace HotFixProject::Controller {

void ScreenCtrl::Init() {
    balances_ = std::make_unique<BalanceBar>(child("UpMenu"), true, info().className);
}

void ScreenCtrl::Destroy() {
    balances_.reset();
    ClosableCtrl::Destroy();
}

}  // namespace HotFixProject::Controller
