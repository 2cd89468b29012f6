/*
 * Holds the one lobby room that the player is in and keeps it in step with the server and the
 * voice channel. Requests go out through GClientGameHall; answers that change the room pass
 * through update_roomInfo, the one place that sets roomInfo and moves the voice channel along.
 * Notices come in by that channel as broadcasts: on_broadcast looks them up in a table, decodes
 * them and raises the matching event. After creating, joining, leaving or checking in, the room is
 * updated before finish runs, so finish can already ask for it.
 */
#include "match/rooms/room_part.h"

#include <algorithm>
#include <utility>

#include "account/user_part.h"
#include "core/tools/loger.h"
#include "core/tools/message_dump.h"
#include "core/tools/util_hex.h"
#include "net/clients/game_hall.h"
#include "net/rpc/ask_until.h"
#include "net/socket/decode.h"
#include "protocol/common/common_rsp.pb.h"
#include "protocol/socket/sys_classify_game_nty.pb.h"
#include "protocol/socket/sys_classify_social_nty.pb.h"
#include "protocol/socket/sys_notify.pb.h"
#include "voice/sdk_zego.h"

using nyFramework::ny_update;

namespace {

namespace Game = Proto::SysClassifyGameNty;
namespace Social = Proto::SysClassifySocialNty;

// The wait between two tries in CheckInRoom, and in GetRoomData after a missing answer.
constexpr float AskAgainSeconds = 2;

// Gives each message type the same signature, so that the table below can hold its decoder; who
// uses the message casts it back to its type.
template <class Nty>
RoomPart::Message read(const std::string& content) {
    return decode<Nty>(content);
}

// A notice is known by biz and classify together, as the game and the social notices number their
// kinds separately.
struct Notice {
    Proto::SysNotify::Biz biz;
    int classify;
    RoomPart::EventType event;
    /// Its line in the log, before the content.
    const char* log;
    /// None for one that only says that it has happened.
    RoomPart::Message (*content)(const std::string&);
    /// The line ends with whom it is about.
    bool namesUser = false;
};
const Notice notices[] = {
    {Proto::SysNotify::SocialNty, Social::SncGiftReceived, RoomPart::GiftNty,
     "========== 送礼广播 =============", read<Social::GiftNty>},
    {Proto::SysNotify::GameNty, Game::GncGameHallReleaseNty, RoomPart::RoomRelease,
     "============ 解散房间 ==========", nullptr},
    {Proto::SysNotify::GameNty, Game::GncGameKickNty, RoomPart::KickNty,
     "============ 踢人广播 ============", read<Game::KickNty>},
    {Proto::SysNotify::GameNty, Game::GncGameUserJoinRoom, RoomPart::UserJoinRoom, "============ 用户进入房间：",
     nullptr, true},
    {Proto::SysNotify::GameNty, Game::GncGameUserLeaveRoom, RoomPart::UserLeaveRoom, "========== 用户离开房间：",
     nullptr, true},
    {Proto::SysNotify::GameNty, Game::GncGameUserBecomeSpeaker, RoomPart::UserSpeaker,
     "========== 上麦 ==============", read<Game::SpeakerNty>},
    {Proto::SysNotify::GameNty, Game::GncGameUserLeaveSpeakerSeat, RoomPart::UserUnSperker,
     "========== 下麦 ============", read<Game::SpeakerNty>},
    {Proto::SysNotify::GameNty, Game::GncGameUserChangeHallRoomMap, RoomPart::RoomMapNty,
     "============ 修改背景 ==========", read<Game::HallRoomMapNty>},
};

template <class Reply>
bool succeeded(const std::shared_ptr<Reply>& reply) {
    return reply && reply->rsp_head().code() == CommonRsp::Success;
}

// Calling an empty std::function throws, and callers may leave finish out.
template <class Reply>
void tell(const RoomPart::Finish<Reply>& finish, const std::shared_ptr<Reply>& reply) {
    if (finish) finish(reply);
}

}  // namespace

RoomPart& RoomPart::ins() {
    static RoomPart part;
    return part;
}

RoomPart::RoomPart() {
    using SDK::sdk_Zego;
    using Payload = sdk_Zego::Payload;
    sdk_Zego::EventListener(sdk_Zego::EventType::BROADCAST, timers_,
                            [this](const Payload& payload) { on_broadcast(payload.at("uid"), payload.at("msg")); });
    // These two only reach the log; listeners learn who comes and goes from the UserJoinRoom and
    // UserLeaveRoom notices.
    sdk_Zego::EventListener(sdk_Zego::EventType::USERLOGIN, timers_,
                            [](const Payload& payload) { Loger::Debug("用户进入房间:" + payload.at("uid")); });
    sdk_Zego::EventListener(sdk_Zego::EventType::USERLOGOUT, timers_,
                            [](const Payload& payload) { Loger::Debug("用户离开房间:" + payload.at("uid")); });
}

void RoomPart::update_roomInfo(const Info* info) {
    Loger::Debug("update_roomInfo ===" + AUtils::PrintInfo(info));
    // Keeps a copy, as the info may lie in a reply that ends with its callback. It has to be set
    // before the voice login, since RoomID() reads it.
    roomInfo = info ? std::make_shared<const Info>(*info) : nullptr;
    using SDK::sdk_Zego;
    if (!roomInfo) return sdk_Zego::LogoutRoom("room");
    // A match has voices of its own. Who comes back from it goes to those of his room again; who is there already would
    // only fall silent by it.
    const bool inMatch = sdk_Zego::room_type == "game" && !sdk_Zego::room_id.empty();
    if (!inMatch && sdk_Zego::room_id != RoomID()) sdk_Zego::LoginRoom(RoomID(), "room");
}

// --- what happens in it ----------------------------------------------------------------------------------------------

void RoomPart::on_broadcast(const std::string& uid, const std::string& msg) {
    const auto told = decode<Proto::SysNotify::SingleSysNotify>(Util_Hex::UnHex(msg));
    Loger::Debug(AUtils::PrintInfo(*told));
    const auto notice = std::ranges::find_if(notices, [&](const Notice& known) {
        return known.biz == static_cast<int>(told->biz()) && known.classify == static_cast<int>(told->classify());
    });
    // An unknown kind is dropped here, so a new notice needs its row in the table before listeners
    // can hear of it.
    if (notice == std::end(notices)) return;
    const Message content = notice->content ? notice->content(told->content()) : nullptr;
    Loger::Debug(notice->log + (content ? AUtils::PrintInfo(*content) : notice->namesUser ? uid : ""));
    const auto kick = std::dynamic_pointer_cast<Game::KickNty>(content);
    // Here the room goes before the event: when the player himself is kicked, listeners to KickNty
    // already find him in no room. A kick of somebody else leaves roomInfo as it is.
    if (kick && kick->to_uid() == UserPart::Uid) update_roomInfo(nullptr);
    on_event(notice->event, uid, content);
    // Who hears of its end may still ask what room it was.
    if (notice->event == RoomRelease) update_roomInfo(nullptr);
}

// The event's value is the index into listeners_, so new events belong before EventTypes, which
// gives the array its size.
void RoomPart::on_event(EventType type, const std::string& uid, const Message& message) {
    listeners_.at(type).raise(uid, message);
}

// --- coming and going ------------------------------------------------------------------------------------------------

void RoomPart::CreateRoom(const std::string& title, Common::GamePlayType type, Common::GameRoomMode mode,
                          Finish<GameHall::CreateHallRoomResp> finish) {
    // finish is not called in this case, nor in the same one in JoinRoom, so a caller must not
    // wait for it.
    if (isInRoom()) return;
    GameHall::CreateHallRoomReq request;
    request.set_player_id(UserPart::Uid);
    request.set_game_room_mode(mode);
    request.set_game_play_mode(type);
    request.set_title(title);
    GClientGameHall::CreateHallRoom(request, [this, finish = std::move(finish)](const auto& reply) {
        if (succeeded(reply)) update_roomInfo(&reply->room_basic_info());
        tell(finish, reply);
    });
}

void RoomPart::JoinRoom(const Info& room, Finish<GameHall::JoinHallRoomResp> finish) {
    if (isInRoom()) return;
    GameHall::JoinHallRoomReq request;
    request.set_room_id(room.room_id());
    request.set_game_play_type(room.game_play_type());
    // The room is captured by copy because the caller's may be gone when the answer comes; the
    // info that is kept is this card, not something from the reply.
    GClientGameHall::JoinHallRoom(request, [this, room, finish = std::move(finish)](const auto& reply) {
        // Who is in it already has only lost its card.
        const bool inside = reply && reply->rsp_head().code() == CommonRsp::CommonErrorUserIsExistInRoom;
        if (succeeded(reply) || inside) update_roomInfo(&room);
        tell(finish, reply);
    });
}

void RoomPart::LeaveRoom(Finish<GameHall::UserLeaveHallRoomResp> finish) {
    if (!isInRoom()) return;
    GameHall::UserLeaveHallRoomReq request;
    request.set_player_id(UserPart::Uid);
    request.set_game_play_mode(RoomType());
    // left is a copy of the id at the time of asking. If he has been kicked from A and has joined
    // B meanwhile, the late answer for A does not take him out of B. Without an answer he stays in
    // the room.
    GClientGameHall::UserLeaveHallRoom(request, [this, left = RoomID(), finish = std::move(finish)](const auto& reply) {
        // A refusal as well says that he is no member.
        if (reply && RoomID() == left) update_roomInfo(nullptr);
        tell(finish, reply);
    });
}

void RoomPart::CheckInRoom(Finish<GameHall::ReBackToHallResp> finish) {
    const auto request = [] {
        GameHall::ReBackToHallReq own;
        own.set_player_id(UserPart::Uid);
        return own;
    };
    // A missing answer and a rate limit tell nothing about the room, so both lead to another try;
    // other codes end the asking.
    const auto told = [](const auto& reply) {
        return reply && reply->rsp_head().code() != CommonRsp::CommonErrorRateLimit;
    };
    const auto answered = [this, finish = std::move(finish)](const auto& reply) {
        // Anything but a success that places him in a hall room clears the room, and with it the
        // voice login.
        const bool inside = succeeded(reply) && reply->player_status() == Common::PsInHallRoom;
        update_roomInfo(inside ? &reply->room_basic_info() : nullptr);
        tell(finish, reply);
    };
    askUntil(GClientGameHall::ReBackToHall, request, {timers_, AskAgainSeconds}, told, answered);
}

// --- the others ------------------------------------------------------------------------------------------------------

void RoomPart::GetRooms(Common::GamePlayType type, std::int64_t page, std::int64_t size,
                        Finish<GameHall::GetHallRoomsResp> finish) const {
    GameHall::GetHallRoomsReq request;
    request.set_page(page);
    request.set_page_size(size);
    request.set_game_play_type(type);
    GClientGameHall::GetHallRooms(request, std::move(finish));
}

void RoomPart::GetRoomData(Finish<GameHall::GetRoomDataResp> finish) {
    if (!isInRoom()) {
        Loger::Debug("不在房间中");
        return tell<GameHall::GetRoomDataResp>(finish, nullptr);
    }
    GameHall::GetRoomDataReq request;
    request.set_room_id(RoomID());
    request.set_game_play_type(RoomType());
    GClientGameHall::GetRoomData(request, [this, finish = std::move(finish), asked = RoomID()](const auto& reply) {
        // An answer for a room that he has left or changed is of no use to the caller, who gets
        // none instead.
        if (RoomID() != asked) return tell<GameHall::GetRoomDataResp>(finish, nullptr);
        if (!reply)
            return ny_update::doLater(
                timers_, [this, finish] { GetRoomData(finish); }, AskAgainSeconds);
        if (reply->rsp_head().code() == CommonRsp::CommonErrorRateLimit) return GetRoomData(finish);
        // A refusal is taken to mean that he is no longer a member. LeaveRoom only sends its
        // request here; roomInfo goes when that is answered, and finish still gets the refusal.
        if (!succeeded(reply)) LeaveRoom();
        tell(finish, reply);
    });
}

void RoomPart::KickPlayer(std::int64_t uid, std::function<void(int code)> callback) {
    // Nobody can kick the owner or himself; the callback is not called then.
    if (!isInRoom() || uid == OwnerId() || uid == UserPart::Uid) return;
    const auto answered = [callback = std::move(callback)](const auto& reply) {
        if (callback) callback(reply ? reply->rsp_head().code() : -1);
    };
    if (OwnerId() == UserPart::Uid) {
        GameHall::OwnerKickPlayerReq request;
        request.set_owner_id(UserPart::Uid);
        request.set_player_id(uid);
        GClientGameHall::OwnerKickPlayer(request, answered);
    } else {
        GameHall::OthersKickPlayerReq request;
        request.set_player_id(uid);
        GClientGameHall::OthersKickPlayer(request, answered);
    }
}

void RoomPart::Gift(int gift, std::int64_t uid, Finish<GameHall::SendGiftsInRoomResp> callback) {
    if (!isInRoom()) return;
    GameHall::SendGiftsInRoomReq request;
    request.set_to_uid(uid);
    request.set_gift_id(gift);
    request.set_amount(1);
    GClientGameHall::SendGiftsInRoom(request, std::move(callback));
}
