#include "ui/loading_ctrl.h"

#include "core/app_link.h"
#include "ui/ui_manager.h"

namespace HotFixProject::Controller {

void LoadingCtrl::Init() {
    turning_ = std::make_shared<tweenRotate>(child("load"), 1.5f);
    turning_->From = 360;
    turning_->To = 1;
    turning_->Play({}, nyFramework::ny_tweenType::LOOP);
    // From now on whoever lets the player wait can show this panel, until the lobby is left.
    AppLink::instance().loading = [](bool open) {
        const auto panel = Manager::UIManager::Instance().GetCtrl<LoadingCtrl>(false);
        if (!panel || !panel->gameObject) return;
        open ? panel->Open() : panel->Close();
    };
}

void LoadingCtrl::Destroy() {
    if (turning_) turning_->Stop();
    BasePanelCtrl::Destroy();
}

}  // namespace HotFixProject::Controller
