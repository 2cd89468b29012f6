#include "ui/panels/base_panel_ctrl.h"

#include "core/content/text_manage.h"
#include "core/hub/frame_hub.h"

namespace HotFixProject::Controller {

BasePanelCtrl::~BasePanelCtrl() {
    using nyFramework::ny_update;
    ny_update::ClearLater(*this);
    ny_update::RemoveInterval(*this);
    ny_update::RemoveUpdate(*this);
    ny_update::ClearTweener(*this);
}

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
