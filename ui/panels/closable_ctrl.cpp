#include "ui/panels/closable_ctrl.h"

#include "core/hub/input_manage.h"

namespace HotFixProject::Controller {

void ClosableCtrl::Open() {
    keys_ = InputManage::Add([this](int key) {
        if (key == InputManage::Escape) Escape();
    });
    BasePanelCtrl::Open();
}

void ClosableCtrl::Close() {
    keys_.reset();
    BasePanelCtrl::Close();
}

}  // namespace HotFixProject::Controller
