#include "social/models/held_room.h"

#include "match/rooms/room_part.h"
#include "social/models/invite_room_part.h"
#include "social/models/voice_chat_part.h"
#include "ui/panels/ui_manager.h"

void returnToHeldRoomOr(std::function<void()> otherwise, std::function<void()> returned) {
    const RoomPart& held = RoomPart::ins();
    if (held.RoomType() == Common::GptInvitation) {
        InviteRoomPart::ins().comeBack([returned](bool) { returned(); }, otherwise);
        return;
    }
    if (held.RoomType() != Common::GptChat) return otherwise();
    const auto show = [otherwise = std::move(otherwise), returned = std::move(returned)](bool) {
        if (!VoiceChatPart::ins().roomInfo) {
            RoomPart::ins().update_roomInfo(nullptr);
            return otherwise();
        }
        HotFixProject::Manager::UIManager::Instance().Open(VoiceChatPart::Screen);
        returned();
    };
    // Without the room's voice nobody has told what has happened there since.
    const bool present = SDK::sdk_Zego::room_id == held.RoomID();
    if (VoiceChatPart::ins().roomInfo && present) return show(true);
    if (!present) SDK::sdk_Zego::LoginRoom(held.RoomID(), "room");
    VoiceChatPart::ins().GetRoomData(show);
}
