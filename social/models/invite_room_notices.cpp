/// What others do to the room for two, and what becomes of it then.
#include "account/account_link.h"
#include "account/user_part.h"
#include "core/content/content_ids.h"
#include "core/tools/loger.h"
#include "match/rooms/room_part.h"
#include "protocol/socket/sys_classify_game_nty.pb.h"
#include "social/models/chat_room_part.h"
#include "social/models/invite_room_part.h"
#include "ui/panels/ui_manager.h"

using HotFixProject::Manager::UIManager;

namespace {

namespace Notices = Proto::SysClassifyGameNty;

constexpr int RemovedText = 197_text, ReleasedText = 198_text;

// Gives a mutable iterator, so that callers can edit or erase the entry, and `end()` when nobody
// matches. The loop doesn't stop at a hit: of the uids 7, 9, 7 it picks the third for 7, where
// GetUserInfo takes the first.
auto lastWithUid(GameHallCommon::InviteRoomData& data, std::int64_t uid) {
    auto& members = *data.mutable_room_user_info();
    auto found = members.end();
    for (auto member = members.begin(); member != members.end(); ++member)
        if (member->user_basic_info().uid() == uid) found = member;
    return found;
}

}  // namespace

// The kind decides as what the content is decoded; a kind without a case here ends with the log
// line.
void InviteRoomPart::OnServiceBrd(const PushRoutes::Notice& notice) {
    const auto kind = static_cast<int>(notice.classify());
    Loger::Debug("!========邀战房间信息类型：" +
                 Notices::GameNtyClassify_Name(static_cast<Notices::GameNtyClassify>(kind)));
    switch (kind) {
        case Notices::GncGameHallReleaseNty: {
            // It comes on the voice channel too, and by then he may be in another one.
            const auto release = decode<Notices::RoomReleaseNty>(notice.content());
            // In room A, a release of B changes nothing; one of A, or one that names no room, ends
            // it.
            if (release->room_id().empty() || release->room_id() == RoomPart::ins().RoomID()) RoomDestroy();
            break;
        }
        case Notices::GncGameInvitationInformNty:
            ChatRoomPart::ins().ReciveRealInviteRoom(*decode<GameHallCommon::HallRoomInfo>(notice.content()));
            break;
        case Notices::GncGameUserLeaveRoom:
            PlayerLeaveRoom(*decode<Member>(notice.content()));
            break;
        // Whoever comes is not added from the notice: the members are loaded anew.
        case Notices::GncGameUserJoinRoom:
        case Notices::GncGameUserRejoinRoom:
            RefreshRoom();
            break;
        case Notices::GncGameUserChangeProps:
            PlayerChangeProp(decode<Member>(notice.content()));
            break;
        default:
            break;
    }
}

void InviteRoomPart::PlayerLeaveRoom(const Member& member) {
    const std::int64_t uid = member.user_basic_info().uid();
    // His own leaving ends the room here without a toast.
    if (uid == UserPart::Uid) return drop();
    if (!RoomData) return;
    // The entry goes first, so that a screen which reads the members on OtherLeft sees the new
    // state.
    removeMember(uid);
    UIManager::Instance().OnMessage(Screen, OtherLeft);
}

void InviteRoomPart::PlayerChangeProp(const std::shared_ptr<Member>& member) {
    if (!RoomData) return;
    // A screen that opens later reads it here.
    if (const auto known = lastWithUid(*RoomData, member->user_basic_info().uid());
        known != RoomData->mutable_room_user_info()->end())
        known->set_props(member->props());
    UIManager::Instance().OnMessage(Screen, PropChanged, member);
}

void InviteRoomPart::removeMember(std::int64_t uid) {
    if (!RoomData) return;
    // KickPlayer removes the other one as well, so a leave notice may find him gone already, and
    // `end()` must not be erased.
    if (const auto member = lastWithUid(*RoomData, uid); member != RoomData->mutable_room_user_info()->end())
        RoomData->mutable_room_user_info()->erase(member);
}

void InviteRoomPart::OwnerKickNty(std::int64_t uid) {
    if (uid != UserPart::Uid) return;
    drop();
    AccountLink::instance().toast(RemovedText);
}

void InviteRoomPart::RoomDestroy() {
    // Asked before drop(), which closes the screen. RefreshRoom also comes here when the player is
    // in no such room, and without an open screen that passes silently.
    const bool shown = UIManager::Instance().CheckOpen(Screen);
    drop();
    if (!shown) return;
    Loger::Debug("============= 邀战房间解散 ============= ");
    AccountLink::instance().toast(ReleasedText);
}

// Frees the player only from a room for two: a room of another kind that RoomPart holds by now
// stays.
void InviteRoomPart::drop() {
    RoomData = nullptr;
    // The notice that would free it may be lost with the room's voice channel.
    if (isInside()) RoomPart::ins().update_roomInfo(nullptr);
    UIManager::Instance().Close(Screen);
}
