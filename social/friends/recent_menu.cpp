/*
 * Shows the latest opponents, fetched from the server, with a button to follow those who are not
 * yet friends. Pressing it only sends the request; the row changes when the new relation arrives
 * through update and ReceiveEvent. A row keeps a record either shared with the list of friends or
 * made for itself.
 */
#include "social/friends/recent_menu.h"

#include "account/follow_relation.h"
#include "account/social_part.h"
#include "account/user_part.h"
#include "net/clients/buddy.h"
#include "net/rpc/reply_head.h"
#include "social/friends/person_row.h"
#include "ui/touch/follow_button.h"
#include "ui/touch/util_button.h"

namespace {

constexpr int MostPlayers = 10;

std::int64_t uidOf(const Buddy::GameBuddyInfo& info) {
    return info.user_info().basic_info().uid();
}

}  // namespace

// --- a player --------------------------------------------------------------------------------------------------------

void RecentMenu::RecentItem::Awake() {
    // Bound without naming a player: follow reads info_ at the press, so Init need not register
    // again.
    Util_Button::Register(gameObject->at("btn_atten").need<engine::Button>(), [this] { follow(); });
}

void RecentMenu::RecentItem::Init(const Common::UserInfo& player) {
    // Only the list of friends knows whom he follows already.
    const SocialPart::Friend known = SocialPart::ins().findFriend(player.basic_info().uid());
    info_ = known ? known->info : std::make_shared<Buddy::GameBuddyInfo>();
    // Only a record of its own is filled. Writing into a known one would change the record shared
    // with the list of friends.
    if (!known) *info_->mutable_user_info() = player;
    showPerson(*gameObject, player);
    gameObject->at("btn_atten").setActive(!known);
    if (!known) inviteToFollow(gameObject->at("btn_atten"));
}

void RecentMenu::RecentItem::follow() {
    // The button stays visible while the following is celebrated, and a press then must not ask
    // again.
    if (follows(info_->follow_action())) return;
    auto& button = gameObject->at("btn_atten").need<engine::Button>();
    button.setInteractable(false);
    SocialPart::ins().FollowFriend(uidOf(*info_), [button = engine::Ref(button)](Common::FollowRelation) {
        if (button) button->setInteractable(true);
    });
}

void RecentMenu::RecentItem::ReceiveEvent(const std::string&, const engine::Data& data) {
    const auto changed = data.object<SocialPart::FriendInfo>();
    // The event goes to the rows in general, so each compares the uid; one that has not had its
    // Init holds no record yet.
    if (!changed || !info_ || changed->uid() != uidOf(*info_)) return;
    info_ = changed->info;
    if (follows(info_->follow_action())) showFollowed();
}

void RecentMenu::RecentItem::showFollowed() {
    engine::Node& button = gameObject->at("btn_atten");
    celebrateFollowing(button, [this, &button, uid = uidOf(*info_)] {
        // The view may show another player by then.
        if (uidOf(*info_) == uid) button.setActive(false);
    });
}

// --- the list --------------------------------------------------------------------------------------------------------

RecentMenu::RecentMenu(engine::Node& root)
    : root_(root), list_(root.at("ScrollView/Content"), &root.at("ScrollView/item"), true) {
    // Its clipped edge must not cut the cards' borders.
    list_.setView = {.paddingleft = 24, .paddingtop = 20, .paddingbottom = 30, .spacing = {0, 15}};
}

void RecentMenu::LoadInterface() {
    Buddy::GetRecentGameResultPlayerListReq request;
    request.set_uid(UserPart::Uid);
    const auto answered = [this, root = root_](const std::shared_ptr<Buddy::GetRecentGameResultPlayerListRsp>& reply) {
        // The root is tested before list_ is touched, since the menu may be gone by then. An
        // answer that fails, or has no head, leaves the old rows standing.
        if (!root || !succeeded(reply, NoHead::IsFailure)) return;
        list_.Clear();
        const auto& players = reply->user_info();
        root->at("none").setActive(players.empty());
        // The latest stand last. Of 25 players, 24 down to 15 are shown; of 4, the lower bound is
        // -6, so 3 down to 0; with none, i starts at -1 and nothing is added.
        for (int i = players.size() - 1; i >= 0 && i >= players.size() - MostPlayers; --i)
            list_.Add()->Init(players[i]);
    };
    GClientBuddy::GetRecentGameResultPlayerList(std::move(request), answered);
}
