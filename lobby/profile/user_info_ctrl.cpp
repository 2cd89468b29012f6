/*
 * Shows the card of another player, filled either from an account that comes with the message or
 * from a lookup by uid. Each message that gets past the uid check hides the card first, and show()
 * brings it back once there is an account to fill it with. wanted_ ties the steps together:
 * OnMessage sets it, Close clears it, and a lookup's answer counts only while it still names the
 * same uid. Init has to build the parts before show() can use them.
 */
#include "lobby/profile/user_info_ctrl.h"

#include "account/social_part.h"
#include "account/user_part.h"
#include "core/content/data_manager.h"
#include "core/content/text_manage.h"
#include "engine/host/window.h"
#include "net/rpc/reply_head.h"
#include "ui/look/picture_loader.h"
#include "ui/look/sprite_manager.h"
#include "ui/panels/ui_manager.h"
#include "ui/touch/follow_button.h"
#include "ui/touch/util_button.h"

namespace HotFixProject::Controller {

void UserInfoCtrl::showPlayer(std::int64_t uid) {
    Manager::UIManager::Instance().Open<UserInfoCtrl>();
    Manager::UIManager::Instance().OnMessage<UserInfoCtrl>(Uid, uid);
}

void UserInfoCtrl::Init() {
    Util_Button::Register(control<engine::Button>("UpMenu/btn_Return"), [this] { Close(); });
    facts_ = std::make_unique<PlayerFacts>(child("userinfo"));
    career_ = std::make_unique<CareerMenu>(child("CareerMenu"));
    medals_ = std::make_unique<MedalMenu>(child("OrderMenu"));
    maps_ = std::make_unique<OthersMaps>(child("MapPMenu"));
    // The tabs take the nodes of the three menus, so the menus must exist by now.
    tabs_ = std::make_unique<ProfileTabs>(
        child("TgMenu"), std::vector<ProfileTabs::Tab>{
                             {"tg_Career", career_->node()}, {"tg_Order", medals_->node()}, {"tg_Map", maps_->node()}});
    child("none").setActive(false);
}

void UserInfoCtrl::Open() {
    ClosableCtrl::Open();
    // Stays hidden until show() has something to fill it with.
    gameObject->setActive(false);
}

void UserInfoCtrl::Close() {
    wanted_ = 0;
    ClosableCtrl::Close();
}

void UserInfoCtrl::OnMessage(int msgId, const engine::Data& msg) {
    const auto account = msgId == Account ? msg.object<Userinfo::GetAccountInfoResponse>() : nullptr;
    // A message with neither an account nor a number counts as uid 0.
    const std::int64_t uid = account ? account->user_info().basic_info().uid() : msg.integer().value_or(0);
    if (uid == UserPart::Uid) return Close();
    // Set before the lookup starts, because its answer is compared with this.
    wanted_ = uid;
    gameObject->setActive(false);
    if (account)
        show(*account);
    else if (msgId == Uid)
        lookUp(uid);
}

void UserInfoCtrl::lookUp(std::int64_t uid) {
    SocialPart::ins().LookUserInfo(uid, [this, uid, view = gameObject](const SocialPart::PlayerInfo& player) {
        // The view is tested first, so that wanted_ is not read once the object is gone. If 7 is
        // asked for and then 9, wanted_ is 9 and the answer about 7 is dropped.
        if (!view || wanted_ != uid) return;
        succeeded(player, NoHead::IsSuccess) ? show(*player) : Close();
    });
}

void UserInfoCtrl::show(const Userinfo::GetAccountInfoResponse& account) {
    gameObject->setActive(true);
    engine::keepPicture(PictureLoader::untilShown());
    facts_->show(account.user_info());
    showTier(account.user_info().basic_info().level_info().exp());
    FollowButton::of(child("userinfo/btn_atten")).show(wanted_, account.relation());
    career_->LoadInterface(account.user_info().extend_info().game_status());
    medals_->LoadInterface(account.goods_info().medals());
    maps_->LoadInterface({account.goods_info().map_list().begin(), account.goods_info().map_list().end()});
    // Each player starts on this tab, whichever was chosen for the one before.
    tabs_->choose("tg_Career");
}

void UserInfoCtrl::showTier(int exp) {
    const auto tier = DataManager::GetSegment(exp);
    if (!tier) return;
    TextManaage::SetTextInfo(tier->name, control<engine::Text>("userinfo/level/name"));
    SpriteManager::GetSegment(tier->ID, control<engine::Image>("userinfo/level/icon"));
}

}  // namespace HotFixProject::Controller
