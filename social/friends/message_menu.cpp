/*
 * Lists the private chats with their unread counts. A row starts from a ChatUser, which supplies
 * the uid and the count; name, head and relation are filled in once SocialPart delivers the
 * record. Until then the row stays blank and cannot be tapped, though it can be deleted.
 * LoadInterface rebuilds the list, and the update methods reach existing rows by message.
 */
#include "social/friends/message_menu.h"

#include <algorithm>
#include <string>
#include <utility>

#include "account/social_part.h"
#include "engine/elements/controls.h"
#include "engine/elements/text.h"
#include "social/friends/person_row.h"
#include "social/models/chat_room_part.h"
#include "ui/touch/util_button.h"

class MessageMenu::MessageItem final : public ny_ScrollviewItem {
  public:
    MessageItem(const ChatUser& user, Remove remove) : data_(user), remove_(std::move(remove)) {}

    void RefreshData(engine::Node& view) override {
        info_ = nullptr;
        showNobody(view);
        showRelation(view, Common::FollowActionUnKnown);
        showUnread();
        Util_Button::Register(view.at("delete").need<engine::Button>(),
                              [uid = data_.UID, remove = remove_] { remove(uid); });
        // The view may still carry the handler of the row it showed before, and a tap would open
        // the wrong chat.
        Util_Button::Cancel(view.need<engine::Button>());
        // Who he is may come later, or never.
        RefreshFinish();
        // The row may be destroyed or have lost its view before the answer comes. The weak pointer
        // is checked first, because this may be used only if the row still lives.
        SocialPart::ins().LookFriend(data_.UID, [self = std::weak_ptr(shared_from_this()), this](const auto& info) {
            if (!self.lock() || !gameObject) return;
            info_ = info;
            show();
        });
    }

    void OnReceiveMsg(const std::string& msg, const engine::Data& data) override {
        if (msg == Unread) {
            const auto& users = ChatRoomPart::ins().ChatRoomInfo.UserList;
            const auto now = std::ranges::find(users, data_.UID, &ChatUser::UID);
            // The row holds a copy of the ChatUser, so the new count must be fetched. If the chat
            // has left the list, the old copy stays.
            if (now != users.end()) data_ = *now;
            return showUnread();
        }
        // Without a record there is nothing to update yet; the answer to LookFriend will fill the
        // row.
        if (!info_) return;
        if (const auto changed = data.object<SocialPart::FriendInfo>(); changed && changed->uid() == data_.UID) {
            info_ = changed->info;
            show();
        }
        const auto player = data.object<Userinfo::GetAccountInfoResponse>();
        if (player && player->user_info().basic_info().uid() == data_.UID) {
            *info_->mutable_user_info() = player->user_info();
            // Here the existing record is changed in place, so whoever shares it sees the new data
            // too. A FriendInfo above replaces the pointer instead.
            info_->set_follow_action(player->relation());
            show();
        }
    }

  private:
    void show() const {
        showPerson(*gameObject, info_->user_info());
        showRelation(*gameObject, info_->follow_action());
        Util_Button::Register(gameObject->need<engine::Button>(), [info = info_] { ChatRoomPart::ins().Open(info); });
    }
    void showUnread() const {
        constexpr int Most = 99;
        engine::Node& badge = gameObject->at("number");
        badge.setActive(data_.unreadnumber > 0);
        // 99 is still written out, 100 becomes "...". At 0 the badge is hidden, whatever its text.
        const std::string number = data_.unreadnumber > Most ? "..." : std::to_string(data_.unreadnumber);
        badge.at("Text").need<engine::Text>().setText(number);
    }

    ChatUser data_;
    /// None until the player's record has come.
    std::shared_ptr<Buddy::GameBuddyInfo> info_;
    Remove remove_;
};

MessageMenu::MessageMenu(engine::Node& root, Remove remove)
    : root_(root), list_(root.at("ScrollView"), {.spacing = 15, .top = 20, .bottom = 30}), remove_(std::move(remove)) {
    list_.AddItem(root.at("ScrollView/item"));
}

void MessageMenu::LoadInterface() {
    std::vector<ny_Scrollview::ItemPtr> rows;
    for (const ChatUser& user : ChatRoomPart::ins().ChatRoomInfo.UserList)
        rows.push_back(std::make_shared<MessageItem>(user, remove_));
    // Must come before the move below, which takes the rows away.
    root_->at("none").setActive(rows.empty());
    list_.SetDatas(std::move(rows), 0);
}
