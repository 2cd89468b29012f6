/*
 * Switches between friends, chats and recent opponents, and turns PartEvents into reloads or
 * updates of these lists. Friends and chats are loaded in Init from what the client holds; recent
 * opponents are requested when their tab is switched on. Unfollowing and removing a chat go
 * through a question: the list's callback remembers whom it concerns and shows the dialog, and the
 * confirming button acts on what was remembered.
 */
#include "social/friends/social_ctrl.h"

#include "account/account_link.h"
#include "core/content/content_ids.h"
#include "engine/elements/controls.h"
#include "social/models/chat_room_part.h"
#include "ui/touch/util_button.h"

namespace HotFixProject::Controller {
namespace {

using engine::Button;
using engine::Toggle;

constexpr const char *Friends = "TgMenu/tg_friends", *Messages = "TgMenu/tg_message", *Recent = "TgMenu/tg_recent";
constexpr const char *Unfollow = "UnfollowMenu", *RemoveChat = "RemoveMenu";

}  // namespace

void SocialCtrl::Init() {
    friends_ = std::make_unique<FriendsMenu>(child("FriendsMenu"), [this](const SocialPart::Friend& who) {
        // Remembered before the dialog appears, because unfollow dereferences it without a check.
        unfollowing_ = who;
        child(Unfollow).setActive(true);
    });
    messages_ = std::make_unique<MessageMenu>(child("MessageMenu"), [this](std::int64_t uid) {
        removedChat_ = uid;
        child(RemoveChat).setActive(true);
    });
    recent_ = std::make_unique<RecentMenu>(child("RecentMenu"));
    lookUid_ = std::make_unique<LookUidMenu>(child("LookUidMenu"));
    Util_Button::Register(control<Button>("FriendsMenu/AddFriend"), [this] { lookUid_->Open(); });
    bindQuestion(Unfollow, [this] { unfollow(); });
    bindQuestion(RemoveChat, [this] { removeChat(); });
    bindTabs();
    // These have no handlers of their own; OnPartEvent sorts them out.
    for (const PartEvent event :
         {PartEvent::ADD_FRIENDS, PartEvent::UPDATA_FRIENDS, PartEvent::UPDATA_PLAYERINFO, PartEvent::UNFOLLOW_FRIENDS,
          PartEvent::UPDATA_CHATLIST, PartEvent::CHANGE_CHATLIST, PartEvent::UPDATA_LOGIN, PartEvent::NET_RECONNECT})
        AddPartListner(event, {});
    // Comes after bindTabs, so that switching to the messages tab already reaches the listeners
    // that show its page.
    showUnread();
    friends_->LoadInterface();
    messages_->LoadInterface();
}

void SocialCtrl::Destroy() {
    BasePanelCtrl::Destroy();
    friends_.reset();
    messages_.reset();
    recent_.reset();
    lookUid_.reset();
}

void SocialCtrl::Open() {
    BasePanelCtrl::Open();
    showUnread();
}

void SocialCtrl::OnPartEvent(PartEvent e, const engine::Data& data) {
    switch (e) {
        case PartEvent::ADD_FRIENDS:
            // Goes on into the next case: a new friend changes the recent rows and, like a lost
            // one, the number of friends, which calls for a full reload there.
            recent_->update(data);
            [[fallthrough]];
        case PartEvent::UNFOLLOW_FRIENDS:
            friends_->LoadInterface();
            return messages_->update(data);
        case PartEvent::UPDATA_FRIENDS:
            // The same people remain, so rows are updated in place and the list is not rebuilt.
            friends_->update(data);
            return messages_->update(data);
        case PartEvent::UPDATA_PLAYERINFO:
            return messages_->update(data);
        case PartEvent::CHANGE_CHATLIST:
            // A new chat needs a new row; for other reasons it is enough to refresh the counts.
            if (data.integer() == ChatRoomPart::NewChat) return messages_->LoadInterface();
            return messages_->updateUnread();
        case PartEvent::UPDATA_CHATLIST:
            return messages_->LoadInterface();
        case PartEvent::UPDATA_LOGIN:
            friends_->LoadInterface();
            messages_->LoadInterface();
            return showUnread();
        case PartEvent::NET_RECONNECT:
            // The other lists are not asked for here. This one comes from the server, and while
            // its tab is off the request can wait until it is switched on.
            if (control<Toggle>(Recent).isOn()) recent_->LoadInterface();
            return;
        default:
            break;
    }
}

void SocialCtrl::bindTabs() {
    const struct {
        const char *toggle, *page;
    } tabs[] = {{Friends, "FriendsMenu"}, {Messages, "MessageMenu"}, {Recent, "RecentMenu"}};
    for (const auto& tab : tabs) {
        // Holds its nodes by value, since the handler outlives the loop and the table of tabs.
        const auto show = [mark = engine::Ref(child(tab.toggle).at("on")),
                           page = engine::Ref(child(tab.page))](bool on) {
            mark->setActive(on);
            page->setActive(on);
        };
        control<Toggle>(tab.toggle).changed.add(show);
        // A toggle reports changes, so its present state has to be applied once by hand.
        show(control<Toggle>(tab.toggle).isOn());
    }
    control<Toggle>(Recent).changed.add([this](bool on) {
        if (on) recent_->LoadInterface();
    });
}

void SocialCtrl::showUnread() {
    // Without unread messages the player's choice of tab is left alone.
    if (ChatRoomPart::ins().GetHaveNReadMessage()) control<Toggle>(Messages).setIsOn(true);
}

// --- questions before something is taken away ------------------------------------------------------------------------

void SocialCtrl::bindQuestion(const char* menu, std::function<void()> confirmed) {
    engine::Node& dialog = child(menu);
    Util_Button::Register(dialog.at("bg/cancel").need<Button>(), [&dialog] { dialog.setActive(false); });
    Util_Button::Register(dialog.at("bg/remove").need<Button>(), std::move(confirmed));
}

void SocialCtrl::unfollow() {
    engine::Node& dialog = child(Unfollow);
    Button& button = dialog.at("bg/remove").need<Button>();
    button.setInteractable(false);
    const auto answered = [dialog = engine::Ref(dialog), button = engine::Ref(button)](bool done) {
        // Stands before the check of the dialog, so that a failure is reported even if the screen
        // has gone.
        if (!done) AccountLink::instance().toast(48_text);
        if (!dialog) return;
        // Also after success, because the same dialog serves the next question. After a failure it
        // stays open for another try.
        button->setInteractable(true);
        if (done) dialog->setActive(false);
    };
    SocialPart::ins().UnfollowFriend(unfollowing_->info, answered);
}

void SocialCtrl::removeChat() {
    // Closes at once, unlike unfollow, which waits for an answer.
    child(RemoveChat).setActive(false);
    ChatRoomPart::ins().RemoveChatRecord(removedChat_);
}

}  // namespace HotFixProject::Controller
