#include "social/panels.h"

#include "core/tools/strings.h"
#include "social/friends/social_ctrl.h"
#include "social/invite/invite_room_ctrl.h"
#include "ui/panels/panel_contents.h"
#include "ui/panels/ui_manager.h"

using namespace HotFixProject;

void registerSocialPanels() {
    Manager::UIManager& panels = Manager::UIManager::Instance();
    panels.Register<Controller::SocialCtrl>(UILayers::Layer0, "ui/social.ab", "SocialPanel");
    panels.Register<Controller::InviteRoomCtrl>(UILayers::Layer3, "ui/inviteroom.ab", "InviteRoomPanel");
    // With the uid of a friend who is invited.
    PanelContents::add(Controller::InviteRoomCtrl::ClassName, [](const std::string& uid) {
        const auto guest = toNumber<std::int64_t>(uid);
        guest ? InviteRoomPart::ins().ChatInvite(*guest) : InviteRoomPart::ins().BuildRoom();
    });
}
