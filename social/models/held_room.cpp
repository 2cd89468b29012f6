#include "social/models/held_room.h"

#include "match/rooms/room_part.h"
#include "social/models/invite_room_part.h"
#include "social/models/voice_chat_part.h"
#include "ui/panels/ui_manager.h"

void returnToHeldRoomOr(std::function<void()> otherwise, std::function<void()> returned) {
    RoomPart& held = RoomPart::ins();
    if (held.RoomType() == Common::GptInvitation) {
        InviteRoomPart::ins().comeBack([returned](bool) { returned(); }, otherwise);
        return;
    }
    // Whoever wants elsewhere must be in none, or he would be sent here again.
    const auto goOn = [&held, otherwise = std::move(otherwise)] {
        held.update_roomInfo(nullptr);
        otherwise();
    };
    if (held.RoomType() != Common::GptChat) return goOn();
    const auto show = [goOn, returned = std::move(returned)](bool) {
        if (!VoiceChatPart::ins().roomInfo) return goOn();
        HotFixProject::Manager::UIManager::Instance().Open(VoiceChatPart::Screen);
        returned();
    };
    // Without the room's voice nobody has told what has happened there since.
    const bool present = SDK::sdk_Zego::room_id == held.RoomID();
    if (VoiceChatPart::ins().roomInfo && present) return show(true);
    if (!present) SDK::sdk_Zego::LoginRoom(held.RoomID(), "room");
    VoiceChatPart::ins().GetRoomData(show);
}
