#include "social/panels.h"

#include <algorithm>

#include "core/tools/strings.h"
#include "lobby/frame/lobby_tab.h"
#include "lobby/frame/main_ctrl.h"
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

/// A player by his number, else the first friend, else some robot.
void openChat(const std::string& uid) {
    constexpr std::int64_t SomeRobot = 101;
    const auto& friends = SocialPart::ins().Friends;
    const std::int64_t partner = toNumber<std::int64_t>(uid).value_or(friends.empty() ? SomeRobot : friends[0]->uid());
    SocialPart::ins().LookFriend(partner, [](const auto& info) { ChatRoomPart::ins().Open(info); });
}

/// Goes into the room of that name, or into any, unless the player is in one.
void openVoiceRoom(const std::string& title) {
    returnToHeldRoomOr([title] {
        constexpr int Enough = 100;
        VoiceChatPart::ins().GetRoomList(1, Enough, [title](const auto& rooms) {
            if (!rooms || rooms->empty()) return;
            const auto named = std::ranges::find(*rooms, title, &VoiceChatPart::Room::title);
            VoiceChatPart::ins().JoinRoom(named == rooms->end() ? rooms->front() : *named, [](bool inside) {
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
        const auto guest = toNumber<std::int64_t>(uid);
        guest ? InviteRoomPart::ins().ChatInvite(*guest) : InviteRoomPart::ins().BuildRoom();
    });
    PanelContents::add(Controller::SocialCtrl::ClassName, [](const std::string&) { openTab(LobbyTab::Friends); });
    PanelContents::add(Controller::VoiceChatCtrl::ClassName, [](const std::string&) { openTab(LobbyTab::VoiceChat); });
    PanelContents::add(Controller::VoiceRoomCtrl::ClassName, openVoiceRoom);
}

}  // namespace

void registerSocialPanels() {
    Manager::UIManager& panels = Manager::UIManager::Instance();
    panels.Register<Controller::SocialCtrl>(UILayers::Layer0, "ui/social.ab", "SocialPanel");
    panels.Register<Controller::ChatRoomCtrl>(UILayers::Layer2, "ui/chatroom.ab", "ChatRoomPanel");
    panels.Register<Controller::InviteRoomCtrl>(UILayers::Layer3, "ui/inviteroom.ab", "InviteRoomPanel");
    panels.Register<Controller::VoiceChatCtrl>(UILayers::Layer0, "ui/voicechat.ab", "VoiceChatPanel");
    panels.Register<Controller::VoiceRoomCtrl>(UILayers::Layer2, "ui/voiceroom.ab", "VoiceRoomPanel");
    addContents();
}
