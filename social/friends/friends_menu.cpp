/*
 * Lists whom the player follows; a tap on a row opens the chat, and its unfollow button calls back
 * to the owner. LoadInterface rebuilds the rows from SocialPart, whereas update offers one changed
 * record to the existing rows, and the one with the same uid takes it.
 */
#include "social/friends/friends_menu.h"

#include <utility>

#include "engine/elements/controls.h"
#include "social/friends/person_row.h"
#include "social/models/chat_room_part.h"
#include "ui/touch/ny_toucher.h"
#include "ui/touch/util_button.h"

class FriendsMenu::FriendItem final : public ny_ScrollviewItem {
  public:
    FriendItem(SocialPart::Friend who, Unfollow unfollow) : who_(std::move(who)), unfollow_(std::move(unfollow)) {}

    void RefreshData(engine::Node& view) override {
        show(view);
        RefreshFinish();
    }
    void OnReceiveMsg(const std::string&, const engine::Data& data) override {
        const auto changed = data.object<SocialPart::FriendInfo>();
        if (!changed || changed->uid() != who_->uid()) return;
        who_ = changed;
        // Besides redrawing, this registers the buttons anew, as their handlers hold the old
        // record by value.
        show(*gameObject);
    }

  private:
    void show(engine::Node& view) const {
        showPerson(view, who_->info->user_info());
        showRelation(view, who_->info->follow_action());
        // The view may outlive this row.
        Util_Button::Register(view.need<engine::Button>(), [who = who_] { ChatRoomPart::ins().Open(who->info); });
        Util_Button::Register(view.at("unfollow").need<engine::Button>(),
                              [who = who_, unfollow = unfollow_] { unfollow(who); });
    }

    SocialPart::Friend who_;
    Unfollow unfollow_;
};

FriendsMenu::FriendsMenu(engine::Node& root, Unfollow unfollow)
    : root_(root),
      list_(root.at("ScrollView"), {.spacing = 15, .top = 20, .bottom = 140, .init_count = 12}),
      unfollow_(std::move(unfollow)) {
    list_.AddItem(root.at("ScrollView/item"));
    ny_toucher::of(root.at("ScrollView")).event_up.add([this](engine::Vec2) { dragged(); });
}

void FriendsMenu::LoadInterface() {
    const auto& friends = SocialPart::ins().Friends;
    // Set on each load, so the notice also goes away once there is a friend.
    root_->at("notfrined").setActive(friends.empty());
    std::vector<ny_Scrollview::ItemPtr> rows;
    // Walks from the back, because the latest friend stands last in Friends.
    for (auto who = friends.rbegin(); who != friends.rend(); ++who)
        rows.push_back(std::make_shared<FriendItem>(*who, unfollow_));
    list_.SetDatas(std::move(rows), 0);
}

void FriendsMenu::dragged() const {
    constexpr float NearTheTop = 500;
    // For a list 1000 high with a top margin of 20, start is 480. A drag that ends with the
    // content at 980 or less asks for fresh records, one that ends further down does not.
    const float start = list_.gameObject->size().y / 2 - list_.config.top;
    if (list_.Content->localPosition().y - start <= NearTheTop) SocialPart::ins().UpdataFriendsInfo();
}
