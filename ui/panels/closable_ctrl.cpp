/*
 * Listens for the Escape key between Open and Close, and leaves the key alone while keysEndAbove
 * is true for this panel's layer.
 */
#include "ui/panels/closable_ctrl.h"

#include "core/hub/input_manage.h"
#include "ui/panels/ui_manager.h"

namespace HotFixProject::Controller {

void ClosableCtrl::Open() {
    keys_ = InputManage::Add([this](int key) {
        if (key == InputManage::Escape && !Manager::UIManager::Instance().keysEndAbove(Layer().lLayer)) Escape();
    });
    BasePanelCtrl::Open();
}

void ClosableCtrl::Close() {
    keys_.reset();
    BasePanelCtrl::Close();
}

}  // namespace HotFixProject::Controller
