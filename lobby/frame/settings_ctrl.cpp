#include "lobby/frame/settings_ctrl.h"

#include "ui/touch/util_button.h"

namespace HotFixProject::Controller {

void SettingsCtrl::Init() {
    view_ = std::make_unique<SettingsPanel>(*gameObject, true);
    Util_Button::Register(control<engine::Button>("close"), [this] { Close(); });
}

void SettingsCtrl::OnMessage(int msgId, const engine::Data& msg) {
    if (msgId == ShowLanguages && view_) view_->LouadUI(msg.boolean().value_or(false));
}

}  // namespace HotFixProject::Controller
