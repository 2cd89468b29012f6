/*
 * Carries a panel's view from its arrival to its removal: the view is kept, bound by Init, given
 * its texts and then shown or hidden by isOpen, which Open and Close may set before there is a
 * view.
 */
#include "ui/panels/base_panel_ctrl.h"

#include "core/content/text_manage.h"

namespace HotFixProject::Controller {

void BasePanelCtrl::OnLoadDown(engine::Node& view) {
    gameObject = view;
    Init();
    SetText();
    view.setActive(isOpen);
}

void BasePanelCtrl::SetText() {
    TextManaage::SetPanelTextInfo(*gameObject);
}

void BasePanelCtrl::Close() {
    if (gameObject) gameObject->setActive(false);
    isOpen = false;
}

void BasePanelCtrl::Open() {
    if (gameObject) gameObject->setActive(true);
    isOpen = true;
}

void BasePanelCtrl::Destroy() {
    if (gameObject) {
        gameObject->destroy();
        State = Manager::UIState::None;
    }
    ClearPartListener();
}

}  // namespace HotFixProject::Controller
