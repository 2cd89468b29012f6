/*
 * Shows the settings panel in the lobby and adds a row that ties the account to Facebook. The
 * row's button is checked again after a binding and with each update of the user data, and goes
 * once the account is on Facebook.
 */
#include "lobby/frame/settings_ctrl.h"

#include "account/social_login.h"
#include "lobby/frame/binding_facebook_ctrl.h"
#include "ui/touch/util_button.h"

namespace HotFixProject::Controller {

void SettingsCtrl::Init() {
    view_ = std::make_unique<SettingsPanel>(*gameObject, true);
    Util_Button::Register(control<engine::Button>("close"), [this] { Close(); });
    bindAccountRow();
}

void SettingsCtrl::bindAccountRow() {
    child("go_facebook").setActive(true);
    child("friends").setActive(false);
    Util_Button::Register(control<engine::Button>("go_facebook/btn_facebook"), [this] {
        logInAndBind(Sso::LmtFacebook, [this, view = gameObject](bool bound) {
            // The answer may come after the panel is gone, so the captured node is checked before
            // anything here uses this.
            if (!view) return;
            check_facebook();
            // What he gets for it is shown below.
            if (bound) Close();
        });
    });
    AddPartListner(PartEvent::UPDATE_USERINFO, [this] { check_facebook(); });
    check_facebook();
}

void SettingsCtrl::check_facebook() {
    child("go_facebook/btn_facebook").setActive(!SDK::isFacebook());
}

void SettingsCtrl::OnMessage(int msgId, const engine::Data& msg) {
    if (msgId == ShowLanguages && view_) view_->LouadUI(msg.boolean().value_or(false));
}

}  // namespace HotFixProject::Controller
