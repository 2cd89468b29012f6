/*
 * Shows the player's friends as rows with an invite button and keeps, row by row, whether it was
 * pressed. LoadFriends builds the rows and replaces the list's contents. After that the picker
 * reaches them through two messages: Opened lifts the pressed state, Changed carries a friend's
 * new record. A row draws its state only while it has a view.
 */
#include "social/invite/friend_picker.h"

#include <utility>

#include "engine/elements/controls.h"
#include "social/friends/person_row.h"
#include "social/models/invite_room_part.h"
#include "ui/look/copied_look.h"
#include "ui/touch/util_button.h"

class FriendPicker::FriendItem final : public ny_ScrollviewItem {
  public:
    explicit FriendItem(SocialPart::Friend who) : info(std::move(who)) {}

    void RefreshData(engine::Node& view) override {
        Util_Button::Register(view.at("btn_invite").need<engine::Button>(), [this] {
            InviteRoomPart::ins().InvitePlayer(info->uid());
            invited = true;
            showButton();
        });
        show();
        RefreshFinish();
    }
    // The press handler holds a pointer to this row, so it is taken off before the view is let go.
    void OnRecycle() override { Util_Button::Cancel(gameObject->at("btn_invite").need<engine::Button>()); }

    void OnReceiveMsg(const std::string& msg, const engine::Data& data) override {
        if (msg == Opened) invited = false;
        // Rows compare uids, because the message is not addressed to one of them; the others keep
        // their record.
        if (const auto changed = data.object<SocialPart::FriendInfo>(); changed && changed->uid() == info->uid())
            info = changed;
        // Without a view the new state is only kept, and RefreshData draws it later.
        if (gameObject) show();
    }

  private:
    void show() const {
        showPerson(*gameObject, info->info->user_info());
        showButton();
    }
    void showButton() const {
        engine::Node& button = gameObject->at("btn_invite");
        copyLook(button.at(invited ? "yes" : "no"), button);
        button.need<engine::Button>().setInteractable(!invited);
    }

    SocialPart::Friend info;
    /// Since the list was opened.
    bool invited = false;
};

FriendPicker::FriendPicker(engine::Node& menu)
    : gameObject(menu), list(menu.at("ScrollView"), {.spacing = 15, .top = 200, .bottom = 0, .init_count = 12}) {
    list.AddItem(menu.at("ScrollView/item"));
    Util_Button::Register(menu.at("btn_return").need<engine::Button>(),
                          [root = gameObject] { root->setActive(false); });
    LoadFriends();
}

void FriendPicker::Open() {
    gameObject->setActive(true);
    list.SendMsgToItem(Opened, {}, false);
}

// Rows run from the last friend to the first. They are new objects, so loading again also forgets
// who was already invited.
void FriendPicker::LoadFriends() {
    const auto& friends = SocialPart::ins().Friends;
    std::vector<ny_Scrollview::ItemPtr> rows;
    for (auto who = friends.rbegin(); who != friends.rend(); ++who) rows.push_back(std::make_shared<FriendItem>(*who));
    list.SetDatas(std::move(rows), 0);
    gameObject->at("none").setActive(friends.empty());
}
