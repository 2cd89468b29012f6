/*
 * Shows the card of one player, picked by his uid. Open asks for his account, and the card appears
 * with the answer; later records reach the same show method through the two Updata overloads,
 * which let only the uid on display through. Close also drops an answer still under way, since
 * that would open the card again.
 */
#include "social/rooms/player_info_menu.h"

#include "core/content/util_text.h"
#include "engine/elements/text.h"
#include "lobby/profile/user_info_ctrl.h"
#include "social/models/voice_chat_part.h"
#include "ui/touch/follow_button.h"
#include "ui/touch/util_button.h"

PlayerInfoMenu::PlayerInfoMenu(engine::Node& menu) : root_(menu), head(menu.at("bg/Head")) {
    Util_Button::Register(menu.at("close").need<engine::Button>(), [this] { Close(); });
    Util_Button::Register(menu.at("bg/btn_userinfo").need<engine::Button>(),
                          [this] { HotFixProject::Controller::UserInfoCtrl::showPlayer(uid); });
    Close();
}

void PlayerInfoMenu::Open(std::int64_t player) {
    // Set before the answer comes, so that whatever compares or reads uid in between already goes
    // by the new player.
    uid = player;
    // The owner of the room cannot be sent out, so his card lacks the button.
    root_->at("bg/btn_kick").setActive(!VoiceChatPart::ins().isOwner(uid));
    lookup_.account(uid, [this](const SocialPart::PlayerInfo& record) {
        root_->setActive(true);
        show(record->user_info(), record->relation());
    });
}

void PlayerInfoMenu::Close() {
    lookup_.forget();
    root_->setActive(false);
}

void PlayerInfoMenu::CloseUI(std::int64_t player) {
    if (player == uid) Close();
}

void PlayerInfoMenu::show(const Common::UserInfo& player, Common::FollowRelation relation) {
    const Common::UserBasicInfo& card = player.basic_info();
    head.LoadInterface(&card);
    engine::Text& name = root_->at("bg/name").need<engine::Text>();
    name.setText(card.nick_name());
    Util_Text::LimitWidth(name);
    FollowButton::of(root_->at("bg/btn_atten")).show(uid, relation);
}

void PlayerInfoMenu::Updata(const SocialPart::FriendInfo& entry) {
    if (entry.uid() == uid) show(entry.info->user_info(), entry.info->follow_action());
}

void PlayerInfoMenu::Updata(const Userinfo::GetAccountInfoResponse& player) {
    if (player.user_info().basic_info().uid() == uid) show(player.user_info(), player.relation());
}
