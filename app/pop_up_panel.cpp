/*
 * Prepares a dialog already present in the scene: texts, background and the cancel button, while
 * the owner registers the yes button.
 */
#include "app/pop_up_panel.h"

#include "core/content/text_manage.h"
#include "engine/elements/text.h"
#include "ui/touch/util_button.h"

PopUpPanel::PopUpPanel(engine::Node& root, int ID, int btnID, bool bleak)
    : btn_yes(root.at("btn_yes").need<engine::Button>()), root_(root) {
    // Captures the node reference instead of `this`, so the click does not depend on this object's
    // address.
    Util_Button::Register(root.at("btn_cancel").need<engine::Button>(), [dialog = root_] { dialog->setActive(false); });
    if (ID) TextManaage::SetTextInfo(ID, root.at("txt").need<engine::Text>());
    if (btnID) TextManaage::SetTextInfo(btnID, root.at("btn_yes/Text").need<engine::Text>());
    root.at("bg1").setActive(!bleak);
    root.at("bg2").setActive(bleak);
}
