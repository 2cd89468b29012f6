/*
 * Asks for a number, looks the player up through SocialPart and, on success, hides itself and
 * passes the answer to the user card's panel. The answer comes later, so its handler holds a Ref
 * to the root node and not this.
 */
#include "social/friends/look_uid_menu.h"

#include "account/account_link.h"
#include "account/social_part.h"
#include "core/hub/input_manage.h"
#include "core/tools/strings.h"
#include "economy/sdk/input_mgr.h"
#include "engine/elements/controls.h"
#include "engine/elements/input_field.h"
#include "lobby/profile/user_info_ctrl.h"
#include "net/rpc/reply_head.h"
#include "ui/panels/ui_manager.h"
#include "ui/touch/util_button.h"

using engine::InputField;

LookUidMenu::LookUidMenu(engine::Node& root) : root_(root) {
    Util_Button::Register(root.at("bg/close").need<engine::Button>(), [this] { root_->setActive(false); });
    InputManage::OnSubmit(&root.at("InputField").need<InputField>(), [this](const std::string& text) { look(text); });
}

void LookUidMenu::Open() {
    root_->setActive(true);
    root_->at("InputField").need<InputField>().setText("");
    SDK::InputMgr::SetInputSearch();
}

void LookUidMenu::look(const std::string& text) {
    const auto uid = toNumber<std::int64_t>(trimmed(text));
    // Text that is no number is ignored, and the field keeps it for correcting.
    if (!uid) return;
    SocialPart::ins().LookUserInfo(*uid, [root = root_](const SocialPart::PlayerInfo& player) {
        if (!root) return;
        // An answer without a head counts as success here.
        const int code = codeOf(*player, NoHead::IsSuccess);
        // An unknown number is cleared away, while after other errors the text stays, so the
        // player can submit it again.
        if (code == CommonRsp::CommonErrorSearchRoomUserIdNotExist)
            root->at("InputField").need<InputField>().setText("");
        if (code != CommonRsp::Success) return AccountLink::instance().toastOfCode(code);
        root->setActive(false);
        using HotFixProject::Controller::UserInfoCtrl;
        // The panel is opened before the message, so that it is there to receive the player.
        HotFixProject::Manager::UIManager::Instance().Open<UserInfoCtrl>();
        HotFixProject::Manager::UIManager::Instance().OnMessage<UserInfoCtrl>(UserInfoCtrl::Account, player);
    });
}
