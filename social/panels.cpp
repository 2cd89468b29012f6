/*
 * Registers the social screens with the UIManager and gives PanelContents a function for each,
 * which takes a text and brings the screen up with something to show. What the text means depends
 * on the screen: a player's number, a room's title, or nothing. Chat and friends go through
 * withFriends, which first makes friends for a player who has none, while the two lobby tabs are
 * reached by a message to MainCtrl.
 */
#include "social/panels.h"

#include <algorithm>

#include "account/social_part.h"
#include "account/timer_part.h"
#include "account/user_part.h"
#include "core/tools/strings.h"
#include "lobby/frame/lobby_tab.h"
#include "lobby/frame/main_ctrl.h"
#include "net/clients/buddy.h"
#include "net/rpc/reply_head.h"
#include "social/chat/chat_room_ctrl.h"
#include "social/friends/social_ctrl.h"
#include "social/invite/invite_room_ctrl.h"
#include "social/models/held_room.h"
#include "social/models/voice_chat_part.h"
#include "social/rooms/voice_chat_ctrl.h"
#include "social/rooms/voice_room_ctrl.h"
#include "ui/panels/panel_contents.h"
#include "ui/panels/ui_manager.h"

using namespace HotFixProject;

namespace {

/// Robots who become friends of a player without any, or there would be little to see.
constexpr std::int64_t FirstRobot = 101, LastRobot = 106;

// Runs `open` at once when there are friends. Otherwise it sends six requests, for 101 to 106, and
// the answer to the one for 106 runs it, even if that failed; so `open` has to cope with an empty
// list.
void withFriends(const std::function<void()>& open) {
    if (!SocialPart::ins().Friends.empty()) return open();
    for (std::int64_t uid = FirstRobot; uid <= LastRobot; ++uid) {
        Buddy::GameBuddyOptReq request;
        request.set_from_uid(UserPart::Uid);
        request.set_to_uid(uid);
        request.set_action(Buddy::KAdd);
        GClientBuddy::GameBuddyOpt(std::move(request), [last = uid == LastRobot, open](const auto& reply) {
            // The pointer handed over points at the friend's data inside the reply and shares
            // ownership of the whole reply, so nothing is copied.
            if (succeeded(reply, NoHead::IsFailure))
                SocialPart::ins().AddFriend({reply, reply->mutable_game_buddy_info()});
            if (last) open();
        });
    }
}

/// They never write by themselves, so a chat with them begins with one message of each kind.
void beginChat(std::int64_t partner) {
    const bool robot = partner >= FirstRobot && partner <= LastRobot;
    // A chat that has any message is left alone, so opening it again does not repeat these.
    if (!robot || !ChatRoomPart::ins().GetChatInfoList(partner).empty()) return;
    using namespace Proto::Msg;
    // The contents have the form that contentOf gives, a bare room or piece number, not the JSON
    // that the server sends.
    const struct {
        bool own;
        std::uint32_t type;
        const char* content;
    } messages[] = {{false, PlainText, "Good game! Rematch?"},
                    {true, PlainText, "Sure! Give me a minute."},
                    {false, MsgType::InviteRoom, "0"},
                    {true, SendPkgGift, "2105"}};
    // `own` decides who is sender and who is receiver. The id is -1 for each, as none of them came
    // from the server.
    for (const auto& [own, type, content] : messages)
        ChatRoomPart::ins().AddChatRoomInfo(
            partner, std::make_shared<EventInformData>(EventInformData{.senduid = own ? UserPart::Uid : partner,
                                                                       .receiveuid = own ? partner : UserPart::Uid,
                                                                       .id = -1,
                                                                       .time = TimerPart::SERVICE_TIME(),
                                                                       .contenttype = type,
                                                                       .content = content}));
}

/// With a player by his number, else with the latest friend.
void openChat(const std::string& number) {
    const auto open = [](std::int64_t uid) {
        SocialPart::ins().LookFriend(uid, [](const auto& info) { ChatRoomPart::ins().Open(info); });
    };
    // A number leads straight to that player, with no robots and no prepared messages.
    if (const auto uid = toNumber<std::int64_t>(number)) return open(*uid);
    withFriends([open] {
        // Looked up only now, because withFriends may just have filled it. It is still empty if
        // the requests failed.
        const auto& friends = SocialPart::ins().Friends;
        if (friends.empty()) return;
        // Comes before opening, so that the chat already has its messages when it is shown.
        beginChat(friends.back()->uid());
        open(friends.back()->uid());
    });
}

/// Goes into the room of that name, or into any, unless the player is in one.
void openVoiceRoom(const std::string& title) {
    returnToHeldRoomOr([title] {
        constexpr int Enough = 100;
        VoiceChatPart::ins().GetRoomList(1, Enough, [title](const auto& rooms) {
            if (!rooms || rooms->empty()) return;
            // When no room has this title, the first in the list is taken; the check above has
            // made sure that there is one.
            const auto named = std::ranges::find(*rooms, title, &VoiceChatPart::Room::title);
            VoiceChatPart::ins().JoinRoom(named == rooms->end() ? rooms->front() : *named, [](bool inside) {
                // JoinRoom reports after the room has been read, so the screen does not open on
                // data that is still under way.
                if (inside) Manager::UIManager::Instance().Open<Controller::VoiceRoomCtrl>();
            });
        });
    });
}

/// The lobby's frame opens its own screens, with their tabs.
void openTab(int tab) {
    Manager::UIManager::Instance().OnMessage<Controller::MainCtrl>(Controller::MainCtrl::ShowTab, tab);
}

void addContents() {
    PanelContents::add(Controller::ChatRoomCtrl::ClassName, openChat);
    // With the uid of a friend who is invited.
    PanelContents::add(Controller::InviteRoomCtrl::ClassName, [](const std::string& uid) {
        // Text that is no number gives no guest, and the room is built without inviting anybody.
        const auto guest = toNumber<std::int64_t>(uid);
        guest ? InviteRoomPart::ins().ChatInvite(*guest) : InviteRoomPart::ins().BuildRoom();
    });
    PanelContents::add(Controller::SocialCtrl::ClassName,
                       [](const std::string&) { withFriends([] { openTab(LobbyTab::Friends); }); });
    PanelContents::add(Controller::VoiceChatCtrl::ClassName, [](const std::string&) { openTab(LobbyTab::VoiceChat); });
    PanelContents::add(Controller::VoiceRoomCtrl::ClassName, openVoiceRoom);
}

}  // namespace

void registerSocialPanels() {
    Manager::UIManager& panels = Manager::UIManager::Instance();
    // The two screens that are tabs of the lobby lie on Layer0, those that open over it on higher
    // layers.
    panels.Register<Controller::SocialCtrl>(UILayers::Layer0, "ui/social.ab", "SocialPanel");
    panels.Register<Controller::ChatRoomCtrl>(UILayers::Layer2, "ui/chatroom.ab", "ChatRoomPanel");
    panels.Register<Controller::InviteRoomCtrl>(UILayers::Layer3, "ui/inviteroom.ab", "InviteRoomPanel");
    panels.Register<Controller::VoiceChatCtrl>(UILayers::Layer0, "ui/voicechat.ab", "VoiceChatPanel");
    panels.Register<Controller::VoiceRoomCtrl>(UILayers::Layer2, "ui/voiceroom.ab", "VoiceRoomPanel");
    addContents();
}
