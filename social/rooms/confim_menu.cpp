/*
 * One dialog serves two questions, and leave tells which one is open. Opening sets the text, the
 * cost and the state of the yes button; QuitEvet then either leaves the room or sends the player
 * in uid out. The dialog closes when the request succeeds and stays open when it fails.
 */
#include "social/rooms/confim_menu.h"

#include <string>

#include "account/user_part.h"
#include "core/content/content_ids.h"
#include "core/content/text_manage.h"
#include "engine/elements/text.h"
#include "social/models/voice_chat_part.h"
#include "ui/touch/util_button.h"

ConfimMenu::ConfimMenu(engine::Node& menu) : root_(menu), btn_yes(menu.at("btn_yes").need<engine::Button>()) {
    // Written once, when the menu is built.
    menu.at("cost/number").need<engine::Text>().setText(std::to_string(VoiceChatPart::ins().KickCost));
    Util_Button::Register(menu.at("btn_cancel").need<engine::Button>(), [this] { Close(); });
    Util_Button::Register(
        *btn_yes, [this] { QuitEvet(); }, 1);
    // The dialog starts hidden.
    Close();
}

void ConfimMenu::ask(int question) {
    root_->setActive(true);
    TextManaage::SetTextInfo(question, root_->at("tx_content").need<engine::Text>());
}

void ConfimMenu::showCost(bool shown) {
    constexpr float Above = 96, Alone = 66;
    root_->at("cost").setActive(shown);
    // The text moves up to make way for the cost line.
    root_->at("tx_content").setOffset({0, shown ? Above : Alone});
}

void ConfimMenu::Open() {
    leave = true;
    ask(209_text);
    showCost(false);
    root_->at("btn_yes/off").setActive(false);
    // The button may still be off from an earlier leave or from a kick the player couldn't pay
    // for.
    btn_yes->setInteractable(true);
}

void ConfimMenu::Open(std::int64_t player) {
    uid = player;
    leave = false;
    ask(210_text);
    CostManage();
}

void ConfimMenu::CostManage() {
    const VoiceChatPart& room = VoiceChatPart::ins();
    // The owner needs no diamonds; others need at least the cost, so at a cost of 20, 20 diamonds
    // are enough and 19 are not.
    const bool owner = room.isOwner(UserPart::Uid), allowed = owner || UserPart::Diamond() >= room.KickCost;
    showCost(!owner);
    root_->at("btn_yes/off").setActive(!allowed);
    btn_yes->setInteractable(allowed);
}

void ConfimMenu::QuitEvet() {
    const auto done = [this, view = root_](bool well) {
        // The answer may come after the view is gone, so this is checked before any member is
        // used.
        if (!view) return;
        if (well) return Close();
        // Only leaving switches the button off, so only then does a failure have to switch it on
        // again.
        if (leave) btn_yes->setInteractable(true);
    };
    if (!leave) return VoiceChatPart::ins().KickPlayer(uid, done);
    // Once he is out, a second try would be refused.
    btn_yes->setInteractable(false);
    VoiceChatPart::ins().LeaveRoom(done);
}
