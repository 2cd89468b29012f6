#include "ui/panels/closable_ctrl.h"

#include "core/hub/input_manage.h"

namespace HotFixProject::Controller {

void ClosableCtrl::Open() {
    BasePanelCtrl::Open();
    InputManage::Remove(*this);
    InputManage::Add(*this, [this](int key) {
        if (key == InputManage::Escape) Escape();
    });
}

void ClosableCtrl::Close() {
    InputManage::Remove(*this);
    BasePanelCtrl::Close();
}

void ClosableCtrl::Destroy() {
    InputManage::Remove(*this);
    BasePanelCtrl::Destroy();
}

}  // namespace HotFixProject::Controller
