/*
 * Runs the rename dialog from typing to the server's answer. Each change of the text is cut to the
 * limit and then decides, together with the diamonds and a pending request, whether the confirm
 * button works. While asking_ is set the button stays off, and the answer clears it.
 */
#include "lobby/profile/renamer_menu.h"

#include "account/user_part.h"
#include "core/content/content_ids.h"
#include "core/content/string_part.h"
#include "core/names/names.h"
#include "economy/sdk/input_mgr.h"
#include "engine/elements/controls.h"
#include "engine/elements/input_field.h"
#include "engine/elements/text.h"
#include "ui/look/copied_look.h"
#include "ui/panels/hint_ctrl.h"
#include "ui/touch/util_button.h"

namespace {

using engine::Button;
using engine::InputField;

constexpr int WidestName = 12;
constexpr float ConfirmInterval = 1;

}  // namespace

RenamerMenu::RenamerMenu(engine::Node& root) : gameObject(root) {
    Util_Button::Register(root.at("close").need<Button>(), [this] { gameObject->setActive(false); });
    Util_Button::Register(
        root.at("confirm").need<Button>(), [this] { confirm(); }, ConfirmInterval);
    root.at("InputField").need<InputField>().valueChanged.add([this](const std::string& text) { typed(text); });
}

void RenamerMenu::Open() {
    gameObject->setActive(true);
    gameObject->at("confirm/Text").need<engine::Text>().setText(std::to_string(UserPart::RenamerCost));
    SDK::InputMgr::SetInputTalk();
    showButton();
}

void RenamerMenu::typed(const std::string& text) {
    // The shortened text goes back into the field first, because showButton judges what the field
    // holds.
    gameObject->at("InputField").need<InputField>().setText(StringPart::GetTransCharNum(text, WidestName));
    showButton();
}

void RenamerMenu::showButton() {
    const std::string& name = gameObject->at("InputField").need<InputField>().text();
    // Having exactly the cost is enough.
    const bool ready = !asking_ && !isBlank(name) && UserPart::Diamond() >= UserPart::RenamerCost;
    engine::Node& button = gameObject->at("confirm");
    button.need<Button>().setInteractable(ready);
    copyLook(button.at(ready ? "on" : "off"), button);
}

void RenamerMenu::confirm() {
    const std::string name = gameObject->at("InputField").need<InputField>().text();
    using HotFixProject::Controller::showToast;
    // Refused before anything is asked, so the dialog stays open with the name still in it.
    if (StringPart::ins().DetectionViolate(name)) return showToast(175_text);
    asking_ = true;
    showButton();
    // The toast appears even if the dialog is gone by then; members are touched only while the
    // view still exists.
    UserPart::Renamer(name, [this, view = gameObject](bool renamed) {
        if (renamed) showToast(176_text);
        if (!view) return;
        asking_ = false;
        view->setActive(false);
        // After a failure the dialog closes too, but the typed name is kept for the next try.
        if (renamed) view->at("InputField").need<InputField>().setText("");
    });
}
