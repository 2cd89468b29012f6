/*
 * Brings the player into a room for two, keeps its members in step with the server and gets him
 * ready for the next duel. RoomPart knows which room he holds, RoomData who is in it, and the two
 * can differ while a request runs. BuildRoom and AcceptInvite first try comeBack, since a held
 * room bars the way into another. CheckInRoom loads the members again, and RefreshRoom adds the
 * screen and the readiness to that; pushes, reconnects and unclear answers lead there. Results
 * come through `finish`, usually after a server's answer.
 */
#include "social/models/invite_room_part.h"

#include <algorithm>

#include "account/account_link.h"
#include "account/timer_part.h"
#include "account/user_part.h"
#include "core/tools/loger.h"
#include "core/tools/message_dump.h"
#include "economy/owned/prop_part.h"
#include "engine/host/window.h"
#include "engine/scene/world.h"
#include "match/rooms/room_part.h"
#include "match/search/match_part.h"
#include "net/clients/game_hall.h"
#include "net/clients/user_status.h"
#include "protocol/socket/sys_classify_game_nty.pb.h"
#include "social/models/chat_room_part.h"
#include "social/models/held_room.h"
#include "ui/panels/ui_manager.h"

using HotFixProject::Manager::UIManager;
using nyFramework::ny_update;

namespace {

namespace Notices = Proto::SysClassifyGameNty;

constexpr auto NoHeadFails = NoHead::IsFailure;

// A lost reply becomes -1, so callers can compare with 0 without a null check of their own.
template <class Reply>
int codeOf(const std::shared_ptr<Reply>& reply) {
    return reply ? codeOf(*reply, NoHeadFails) : -1;
}

bool inLobby() {
    return engine::World::instance().activeScene() == "scene_main";
}

/// The player sees it in his chat with the friend, who gets a notice.
void fileInvitation(std::int64_t uid) {
    const auto message = std::make_shared<EventInformData>();
    message->senduid = UserPart::Uid;
    message->receiveuid = uid;
    message->contenttype = Proto::Msg::InviteRoom;
    message->content = RoomPart::ins().RoomID();
    message->time = TimerPart::SERVICE_TIME();
    ChatRoomPart::ins().AddChatRoomInfo(uid, message);
}

}  // namespace

InviteRoomPart& InviteRoomPart::ins() {
    // Built on first use, and the constructor registers the listeners, so nothing is heard before
    // somebody has called this.
    static InviteRoomPart part;
    return part;
}

// Goes by the room that RoomPart holds, not by RoomData, which is still null between joining and
// the first load.
bool InviteRoomPart::isInside() {
    return RoomPart::ins().RoomType() == Common::GptInvitation;
}

InviteRoomPart::InviteRoomPart() {
    AddPartListner(PartEvent::APP_ACTIVE);
    AddPartListner(PartEvent::NET_RECONNECT);
    const auto hear = [this](RoomPart::EventType type, RoomPart::Listener listener) {
        heard_.push_back(RoomPart::ins().EventListener(type, std::move(listener)));
    };
    for (const auto type : {RoomPart::UserJoinRoom, RoomPart::UserLeaveRoom})
        hear(type, [this](const std::string&, const RoomPart::Message&) { RefreshRoom(); });
    hear(RoomPart::RoomRelease, [this](const std::string&, const RoomPart::Message&) { RoomDestroy(); });
    hear(RoomPart::KickNty, [this](const std::string&, const RoomPart::Message& message) {
        // A message of another type gives null here and is passed over.
        if (const auto kick = std::dynamic_pointer_cast<Notices::KickNty>(message)) OwnerKickNty(kick->to_uid());
    });
    heard_.push_back(
        ChatRoomPart::ins().invited.hear([this](std::int64_t uid, const std::string& room) { meet(uid, room); }));
}

// Both events are treated alike. The waiting retry is dropped because RefreshRoom leads to
// getReady by itself.
void InviteRoomPart::OnPartEvent(PartEvent, const engine::Data&) {
    // Whoever waits for his next try to get ready has found his moment.
    timers_.clear();
    RefreshRoom();
}

// The pointer leads into RoomData and is good only until the members are replaced or removed, so
// don't keep it across a request.
const InviteRoomPart::Member* InviteRoomPart::GetUserInfo(std::int64_t uid) const {
    if (!RoomData) return nullptr;
    const auto& members = RoomData->room_user_info();
    const auto found =
        std::ranges::find_if(members, [&](const Member& member) { return member.user_basic_info().uid() == uid; });
    return found == members.end() ? nullptr : &*found;
}

// Null when there is no data or the player is alone; if several others were listed, the last would
// count.
const InviteRoomPart::Member* InviteRoomPart::GetOther() const {
    const Member* other = nullptr;
    if (RoomData)
        for (const Member& member : RoomData->room_user_info())
            if (member.user_basic_info().uid() != UserPart::Uid) other = &member;
    return other;
}

// --- who is in it ----------------------------------------------------------------------------------------------------

bool InviteRoomPart::takeData(const DataReply& reply) {
    // A failed reply, or one about another kind of room, leaves RoomData as it was.
    if (codeOf(reply) != 0 || !reply->room_data().has_invite()) return false;
    // Points at the invite part inside the reply and shares ownership of the whole reply, so
    // nothing is copied and the reply lives as long as RoomData does.
    RoomData = {reply, reply->mutable_room_data()->mutable_invite()};
    Loger::Debug(AUtils::PrintInfo(*RoomData));
    // The data is taken even when the player is missing from it; the result tells whether he is
    // listed.
    return GetUserInfo(UserPart::Uid) != nullptr;
}

// Without a held room it answers false at once and sends nothing.
void InviteRoomPart::CheckInRoom(const Finish& finish) {
    if (!isInside()) return finish(false);
    RoomPart::ins().GetRoomData([this, finish](const DataReply& reply) {
        if (takeData(reply)) return finish(true);
        // None: he has left it meanwhile.
        if (!reply || !isInside()) return finish(false);
        // The server has answered, but not with a room for two that lists him. He leaves what
        // RoomPart still holds, and the result is false however that ends.
        RoomPart::ins().LeaveRoom([finish](const auto&) { finish(false); });
    });
}

void InviteRoomPart::RefreshRoom(const Finish& finish) {
    CheckInRoom([this, finish](bool inside) {
        // RoomDestroy also frees RoomPart, so `finish(false)` finds the player in no room for two
        // and can start afresh.
        inside ? show() : RoomDestroy();
        if (inside) getReady();
        finish(inside);
    });
}

void InviteRoomPart::show() const {
    // After a match it must not cover the result.
    if (!inLobby()) return;
    UIManager& panels = UIManager::Instance();
    // An open screen isn't opened twice, but it still hears RoomLoaded and can read the members
    // again.
    if (!panels.CheckOpen(Screen)) panels.Open(Screen);
    panels.OnMessage(Screen, RoomLoaded);
}

// --- into it ---------------------------------------------------------------------------------------------------------

bool InviteRoomPart::comeBack(const Finish& finish, const std::function<void()>& otherwise) {
    RoomPart& room = RoomPart::ins();
    // False means only that the player is in no room and the caller has to go on. After true, the
    // caller must stop: `finish` or `otherwise` takes over.
    if (!room.isInRoom()) return false;
    if (!isInside()) {
        // Back in a room of another kind, the wish has failed. If that room is gone, `otherwise`
        // runs the caller's method again, and this time it passes the check above, as RoomPart was
        // cleared before.
        returnToHeldRoomOr(otherwise, [finish] { finish(false); });
        return true;
    }
    // Taking the card again leads back to the voices, which were left with the screen.
    const RoomPart::Info held = room.info();
    room.update_roomInfo(&held);
    RefreshRoom([finish, otherwise](bool inside) { inside ? finish(true) : otherwise(); });
    return true;
}

void InviteRoomPart::BuildRoom(const Finish& finish) {
    if (comeBack(finish, [this, finish] { BuildRoom(finish); })) return;
    RoomPart::ins().CreateRoom("", Common::GptInvitation, Common::GrmTwoPlayers, [this, finish](const auto& reply) {
        if (codeOf(reply) != 0) return notLetIn(reply, Common::GptInvitation, finish);
        RoomPart::ins().GetRoomData([this, finish](const DataReply& data) {
            const bool loaded = takeData(data);
            // Runs before the screen opens, so ChatInvite has its invitation under way by then.
            // AcceptInvite does it in the other order.
            finish(loaded);
            if (loaded) show();
        });
    });
}

void InviteRoomPart::AcceptInvite(const std::string& roomid, const Finish& finish) {
    // Who already is in a room for two comes back to that one, and `finish(true)` then doesn't
    // mean `roomid`. That is why meet leaves first.
    if (comeBack(finish, [this, roomid, finish] { AcceptInvite(roomid, finish); })) return;
    RoomPart::Info room;
    room.set_room_id(roomid);
    room.set_game_room_mode(Common::GrmTwoPlayers);
    room.set_game_play_type(Common::GptInvitation);
    RoomPart::ins().JoinRoom(room, [this, finish](const auto& joined) {
        // What counts is whether RoomPart holds a room now, not the code of the reply.
        if (!RoomPart::ins().isInRoom()) return notLetIn(joined, Common::GptInvitation, finish);
        RoomPart::ins().GetRoomData([this, finish](const DataReply& data) {
            const bool loaded = takeData(data);
            loaded ? show() : toastFailure(data);
            finish(loaded);
        });
    });
}

void InviteRoomPart::InvitePlayer(std::int64_t uid, const Finish& finish) {
    // Noted before the request goes out, because meet compares it and the other one's invitation
    // may arrive before the answer.
    invited_[uid] = RoomPart::ins().RoomID();
    GameHall::InvitePlayerReq request;
    request.set_room_id(RoomPart::ins().RoomID());
    request.set_game_play_type(Common::GptInvitation);
    request.set_from_id(UserPart::Uid);
    request.set_to_id(uid);
    GClientGameHall::InvitePlayer(request, [uid, finish](const auto& reply) {
        const bool invited = codeOf(reply) == 0;
        invited ? fileInvitation(uid) : AccountLink::instance().toast(48_text);
        finish(invited);
    });
}

void InviteRoomPart::ChatInvite(std::int64_t uid, const Finish& finish) {
    BuildRoom([this, uid, finish](bool built) {
        // `finish` reports whether the room stands; a failed invitation shows only as a toast.
        if (built) InvitePlayer(uid);
        finish(built);
    });
}

// Two friends who have invited each other, each waiting alone, end up in one room: the lower uid
// stays. Say 5 waits in A and 9 in B. When 5 hears of B, he invites 9 again; when 9 hears of A, he
// leaves B and joins 5.
void InviteRoomPart::meet(std::int64_t uid, const std::string& room) {
    const std::string& own = RoomPart::ins().RoomID();
    const bool waits = isInside() && UIManager::Instance().CheckOpen(Screen) && !GetOther();
    // Moves only for somebody whom he has invited into the room he is in now; an invitation from
    // an earlier room doesn't count.
    if (!waits || own == room || invited_[uid] != own) return;
    // Who stays asks once more: the other one may have heard of it before he had invited anybody.
    if (UserPart::Uid < uid) return InvitePlayer(uid);
    // Erased before the requests start, so that the same invitation, coming again meanwhile,
    // doesn't begin a second move.
    invited_.erase(uid);
    CheckInRoom([this, room](bool inside) {
        // Somebody has just come.
        if (inside && GetOther()) return;
        LeaveRoom([this, room](bool) {
            AcceptInvite(room, [this](bool met) {
                // He has given up his own room by now, so he gets a new one rather than none.
                if (!met) BuildRoom();
            });
        });
    });
}

// --- in it -----------------------------------------------------------------------------------------------------------

void InviteRoomPart::SetProp(int kind, const Finish& finish) {
    GameHall::SetRoomPropsReq request;
    request.set_player_id(UserPart::Uid);
    request.set_props(static_cast<GameCommon::PropsKind>(kind));
    GClientGameHall::SetRoomProps(request, [this, kind, finish](const auto& reply) {
        const bool taken = codeOf(reply) == 0;
        if (taken) {
            // Set only once the server has agreed, so a refusal leaves the former choice in place.
            MatchPart::ins().propsKind = kind;
        } else {
            toastFailure(reply);
            PropPart::ins().reload();
            // Whether the server took it is open then, and the reloaded members tell.
            if (isUnknown(reply)) RefreshRoom();
        }
        finish(taken);
    });
}

void InviteRoomPart::KickPlayer(const Finish& finish) {
    const Member* other = GetOther();
    if (!other) return finish(false);
    // The uid is captured by value: `other` points into RoomData, which may be replaced before the
    // answer comes.
    RoomPart::ins().KickPlayer(other->user_basic_info().uid(),
                               [this, finish, uid = other->user_basic_info().uid()](int code) {
                                   if (code == 0)
                                       removeMember(uid);
                                   else
                                       AccountLink::instance().toast(48_text);
                                   if (code < 0) RefreshRoom();
                                   finish(code == 0);
                               });
}

void InviteRoomPart::LeaveRoom(const Finish& finish) {
    const auto left = [this, finish] {
        Loger::Debug("离开房间！");
        // Unlike drop(), this leaves the screen open; closing it is up to the caller.
        RoomData = nullptr;
        finish(true);
    };
    if (!RoomPart::ins().isInRoom()) return left();
    RoomPart::ins().LeaveRoom([this, left, finish](const auto& reply) {
        const int code = codeOf(reply);
        // A server that says he is in no room has confirmed what was wanted, so this counts as
        // left.
        if (code == 0 || code == CommonRsp::CommonErrorNotInRoom) return left();
        if (isUnknown(reply)) RefreshRoom();
        finish(false);
    });
}

// --- ready for the next duel -----------------------------------------------------------------------------------------

void InviteRoomPart::ReturnRoom(const Finish& finish) {
    Loger::Debug("=================结束游戏返回房间===========");
    if (RoomData) {
        auto& members = *RoomData->mutable_room_user_info();
        // Until the server tells who is back, both are waited for.
        if (members.size() > 1)
            for (int i = 0; i < 2; ++i) members[i].set_is_ready(false);
        show();
        // The player himself is back in a moment, and whose room it is was forgotten with the match.
        constexpr double Moment = .4;
        engine::keepPicture(
            [this] {
                // True as soon as he is marked ready, or when he isn't listed and there is nothing
                // to wait for.
                const Member* own = GetUserInfo(UserPart::Uid);
                return !own || own->is_ready();
            },
            Moment);
    }
    // RoomPart has to ask the server first: RefreshRoom goes by what it holds and would otherwise
    // take the forgotten room for a released one.
    RoomPart::ins().CheckInRoom([this, finish](const auto&) { RefreshRoom(finish); });
}

void InviteRoomPart::getReady() {
    const Member* own = GetUserInfo(UserPart::Uid);
    // No turn when he is unlisted, ready already or outside the lobby, or when `readiness_` gives
    // none. The callbacks carry the turn along without reading it, which keeps it alive until the
    // last request is done.
    const OneCall::Turn turn = own && !own->is_ready() && inLobby() ? readiness_.begin() : nullptr;
    if (!turn) return;
    Tessel::GetUserRoomInfoReq request;
    request.set_uid(UserPart::Uid);
    GClientUserStatus::GetUserRoomInfo(request, [this, turn](const auto& reply) {
        // This client may not have heard of it yet; the next duel would begin under its result.
        const bool plays = reply && reply->has_room_session();
        // A running match and a lost answer both mean trying later; any other answer without a
        // session lets him go on.
        plays || unanswered(reply) ? getReadyLater() : keepPlaying(turn);
    });
}

void InviteRoomPart::keepPlaying(const OneCall::Turn& turn) {
    GameHall::KeepPlayingGameReq request;
    request.set_player_id(UserPart::Uid);
    request.set_room_id(RoomPart::ins().RoomID());
    GClientGameHall::KeepPlayingGame(request, [this, turn](const auto& reply) {
        if (unanswered(reply)) return getReadyLater();
        // A refusal isn't tried again, and the room may have been dropped while the request ran.
        if (codeOf(reply) != 0 || !RoomData) return;
        // Marks him ready without loading the room again, so the next getReady stops at once.
        for (Member& member : *RoomData->mutable_room_user_info())
            if (member.user_basic_info().uid() == UserPart::Uid) member.set_is_ready(true);
        show();
    });
}

// Tries again by way of RefreshRoom, so each round starts from fresh members and ends by itself
// once the room is gone or he is ready. The timer sits in `timers_`, where OnPartEvent can cancel
// it.
void InviteRoomPart::getReadyLater() {
    constexpr float AskAgainSeconds = 2;
    ny_update::doLater(
        timers_, [this] { RefreshRoom(); }, AskAgainSeconds);
}
