#include "ui/panels/loading_ctrl.h"

#include "core/startup/app_link.h"

namespace HotFixProject::Controller {

void LoadingCtrl::Init() {
    turning_ = std::make_shared<tweenRotate>(child("load"), 1.5f);
    turning_->From = 360;
    turning_->To = 1;
    turning_->Play({}, nyFramework::ny_tweenType::LOOP);
    // From now on whoever lets the player wait can show this panel, until its scene is left.
    AppLink::instance().loading = [this, view = gameObject](bool open) {
        if (!view) return;
        open ? Open() : Close();
    };
}

void LoadingCtrl::Destroy() {
    if (turning_) turning_->Stop();
    BasePanelCtrl::Destroy();
}

}  // namespace HotFixProject::Controller
