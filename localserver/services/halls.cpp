/// The life of the lobby's rooms.
#include "localserver/game/halls.h"

#include <nlohmann/json.hpp>

#include "core/names/names.h"
#include "localserver/game/matches.h"
#include "localserver/lobby/pages.h"
#include "localserver/players/chat.h"
#include "localserver/players/items.h"
#include "localserver/players/rewards.h"
#include "localserver/players/robots.h"
#include "localserver/services/services.h"
#include "protocol/match/game_hall.pb.h"
#include "protocol/socket/sys_classify_game_nty.pb.h"

namespace localserver {
namespace {

using namespace GameHall;

constexpr size_t longest_title = 80;   // in bytes
constexpr int own_voice_room = 40005;  // its row among the features that open

// The condition is kept as text in the table and must begin with a number, or stoi() throws. A
// condition of "30" admits a player with 30 stars and keeps out one with 29.
bool mayOpenVoiceRoom(World& world, std::int64_t uid) {
    const int stars = std::stoi(world.tables.row("10_unlock", own_voice_room)->at("Condition").get<std::string>());
    return userOf(world, uid).value().extend_info().game_status().starts_earned() >= stars;
}

RetCode createRoom(World& world, std::int64_t uid, const CreateHallRoomReq& request, CreateHallRoomResp& reply) {
    // The kind of play fixes the size: voice rooms are for eight, invitation rooms for two. The
    // client sends both, and a pair that does not match is refused.
    const bool voice = request.game_play_mode() == Common::GptChat;
    const auto mode = voice ? Common::GrmEightPlayers : Common::GrmTwoPlayers;
    if ((!voice && request.game_play_mode() != Common::GptInvitation) || request.game_room_mode() != mode)
        return CommonRsp::RequestReject;
    // A player is in one room at most; the handlers that find his room by his uid alone rely on
    // that.
    if (world.halls->of(uid)) return CommonRsp::CommonErrorUserIsExistInRoom;
    // Only voice rooms have a title. For an invitation room the one sent is ignored and an empty
    // one is used.
    if (voice && (isBlank(request.title()) || request.title().size() > longest_title)) return CommonRsp::RequestReject;
    if (voice && !mayOpenVoiceRoom(world, uid)) return CommonRsp::CommonErrorNotUpToStandardNotReceived;
    *reply.mutable_room_basic_info() =
        world.halls->open(uid, request.game_play_mode(), mode, voice ? request.title() : "").info;
    return CommonRsp::Success;
}

RetCode joinRoom(World& world, std::int64_t uid, const JoinHallRoomReq& request, JoinHallRoomResp&) {
    // Both are looked up first, because the answer depends on whether the room asked for is his
    // own, another one or none.
    Hall *hall = world.halls->find(request.room_id()), *own = world.halls->of(uid);
    // Comes before the question whether the room is open to him, so a member always learns that he
    // is already inside.
    if (hall && hall == own) return CommonRsp::CommonErrorUserIsExistInRoom;
    // Who only guesses its number learns nothing.
    if (!hall || !hall->isOpenTo(uid)) return CommonRsp::CommonErrorRoomNotExist;
    // He must leave his own room first. This comes after the check above, so a wrong number gets
    // the same answer whether or not he has a room.
    if (own) return CommonRsp::OpNotPermitted;
    if (hall->isFull()) return CommonRsp::CommonErrorRoomFull;
    world.halls->join(*hall, uid);
    return CommonRsp::Success;
}

RetCode leaveRoom(World& world, std::int64_t uid, const UserLeaveHallRoomReq&, UserLeaveHallRoomResp&) {
    Hall* hall = world.halls->of(uid);
    if (!hall) return CommonRsp::CommonErrorNotInRoom;
    world.halls->leave(*hall, uid);
    return CommonRsp::Success;
}

RetCode listRooms(World& world, std::int64_t, const GetHallRoomsReq& request, GetHallRoomsResp& reply) {
    if (request.game_play_type() != Common::GptChat) return CommonRsp::RequestReject;  // others are not public
    // pageOf() cuts the requested page out of the full list of voice rooms.
    for (const auto& room : pageOf(world.halls->list(Common::GptChat), request, reply)) *reply.add_rooms() = room;
    return CommonRsp::Success;
}

RetCode getRoomData(World& world, std::int64_t uid, const GetRoomDataReq& request, GetRoomDataResp& reply) {
    const Hall* hall = world.halls->of(uid);
    // Only members see what is inside, and the number must match, so a late request about a room
    // he has left gets no data of his present one.
    if (!hall || hall->info.room_id() != request.room_id()) return CommonRsp::CommonErrorNotInRoom;
    *reply.mutable_room_basic_info() = hall->info;
    // A voice room reports only who speaks; the members and the countdown below belong to rooms
    // for two.
    if (hall->info.game_play_type() == Common::GptChat) {
        for (const std::int64_t speaker : hall->speakers)
            reply.mutable_room_data()->mutable_chat()->add_speakers(speaker);
        return CommonRsp::Success;
    }
    GameHallCommon::InviteRoomData& data = *reply.mutable_room_data()->mutable_invite();
    // The position in the list of members is passed on as the player's place, so their order shows
    // in the reply.
    for (size_t i = 0; i < hall->members.size(); ++i)
        *data.add_room_user_info() = world.halls->describe(hall->members[i], static_cast<int>(i));
    data.set_countdown_tms(hall->starts);
    return CommonRsp::Success;
}

RetCode reBackToHall(World& world, std::int64_t uid, const ReBackToHallReq&, ReBackToHallResp& reply) {
    // Asked without a room number, so that a client that has lost its state can find out where the
    // player is.
    const Hall* hall = world.halls->of(uid);
    if (hall) *reply.mutable_room_basic_info() = hall->info;
    // After the match he goes back into his room.
    reply.set_player_status(hall                            ? Common::PsInHallRoom
                            : world.matches->sessionOf(uid) ? Common::PsInGame
                                                            : Common::PsUnknown);
    return CommonRsp::Success;
}

RetCode invitePlayer(World& world, std::int64_t uid, const InvitePlayerReq& request, InvitePlayerRsp&) {
    Hall* hall = world.halls->of(uid);
    // Voice rooms are refused here too, with the same code as having no room.
    if (!hall || !hall->forTwo()) return CommonRsp::CommonErrorNotInRoom;
    const std::int64_t other = request.to_id();
    if (other == uid || !accountExists(world, other)) return CommonRsp::CommonErrorTargetNotExist;
    // A robot needs neither a notice nor a chat message: the guests handle it, and their code is
    // the answer.
    if (isRobot(other)) return world.halls->guests.invite(*hall, other);
    // Noted whichever way the invitation travels below.
    hall->invited.insert(other);
    // A copy, so that naming the sender as owner does not change the room itself.
    GameHallCommon::HallRoomInfo invitation = hall->info;
    invitation.set_owner_id(uid);  // the chat shows it as his
    // A connected player gets the whole description of the room at once; to others only its number
    // goes, as a chat message.
    if (world.connected(other))
        notifyGame(world, other, Proto::SysClassifyGameNty::GncGameInvitationInformNty, invitation);
    else  // he finds it among what he missed
        sendChat(world, uid, other, Proto::Msg::InviteRoom, nlohmann::json{{"room_id", hall->info.room_id()}}.dump());
    return CommonRsp::Success;
}

RetCode keepPlaying(World& world, std::int64_t uid, const KeepPlayingGameReq& request, KeepPlayingGameResp&) {
    Hall* hall = world.halls->of(uid);
    // The number keeps a late request about an earlier room from making him ready in the present
    // one.
    if (!hall || hall->info.room_id() != request.room_id()) return CommonRsp::CommonErrorNotInRoom;
    world.halls->makeReady(*hall, uid);
    return CommonRsp::Success;
}

RetCode setRoomProps(World& world, std::int64_t uid, const SetRoomPropsReq& request, SetRoomPropsResp&) {
    Hall* hall = world.halls->of(uid);
    if (!hall) return CommonRsp::CommonErrorNotInRoom;
    // If the choice fails, the others in the room are told nothing.
    if (const RetCode code = chooseMatchProp(world, uid, request.props())) return code;
    // find() has a result here, because the room itself was found through this player.
    world.halls->notifyOthers(*hall, uid, Proto::SysClassifyGameNty::GncGameUserChangeProps,
                              world.halls->describe(*hall->find(uid), 0));
    return CommonRsp::Success;
}

/// The owner may send anybody out; others pay for it, and only in voice rooms.
RetCode kick(World& world, std::int64_t uid, std::int64_t other, bool as_owner) {
    // Both kinds of kick end here. The room is the caller's own, so nobody can act on a room he is
    // not in.
    Hall* hall = world.halls->of(uid);
    if (!hall) return CommonRsp::CommonErrorNotInRoom;
    const std::int64_t owner = hall->info.owner_id();
    // Each call is for one side only: a guest cannot use the owner's free kick, and the owner
    // cannot use the paid one. With as_owner true and another owner, true != false refuses.
    if (as_owner != (uid == owner)) return CommonRsp::CommonErrorNotOwnerKickPlayer;
    // The owner can never be sent out, nobody kicks himself, and the target must be in this same
    // room.
    if (other == owner || other == uid || !hall->find(other)) return CommonRsp::CommonErrorTargetNotExist;
    if (!as_owner) {
        if (hall->info.game_play_type() != Common::GptChat) return CommonRsp::CommonErrorNotOwnerKickPlayer;
        // Charged after all other checks, so a refused kick costs nothing, and a failed payment
        // leaves the other player in the room.
        const std::vector<int> price = world.tables.define(10006).at(0);
        if (const RetCode code = pay(world, uid, price.at(0), price.at(1))) return code;
    }
    world.halls->kick(*hall, uid, other);
    return CommonRsp::Success;
}

// The flag only says which call was used; kick() checks it against the real owner.
RetCode ownerKicks(World& world, std::int64_t uid, const OwnerKickPlayerReq& request, OwnerKickPlayerResp&) {
    return kick(world, uid, request.player_id(), true);
}

RetCode otherKicks(World& world, std::int64_t uid, const OthersKickPlayerReq& request, OthersKickPlayerResp&) {
    return kick(world, uid, request.player_id(), false);
}

}  // namespace

// Handlers get their room through world.halls, so it must be set before the first of these calls
// arrives.
void addHalls(Rpcs& rpcs) {
    rpcs.service("game_hall.GameHallService")
        .add("CreateHallRoom", createRoom)
        .add("JoinHallRoom", joinRoom)
        .add("UserLeaveHallRoom", leaveRoom)
        .add("GetHallRooms", listRooms)
        .add("GetRoomData", getRoomData)
        .add("ReBackToHall", reBackToHall)
        .add("InvitePlayer", invitePlayer)
        .add("KeepPlayingGame", keepPlaying)
        .add("SetRoomProps", setRoomProps)
        .add("OwnerKickPlayer", ownerKicks)
        .add("OthersKickPlayer", otherKicks);
}

}  // namespace localserver
