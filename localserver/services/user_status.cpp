#include "localserver/game/matches.h"
#include "localserver/services/services.h"
#include "protocol/match/tessel.pb.h"

namespace localserver {
namespace {

RetCode getUserRoomInfo(World& world, std::int64_t uid, const Tessel::GetUserRoomInfoReq& request,
                        Tessel::GetUserRoomInfoResp& reply) {
    if (request.uid() != uid) return CommonRsp::OpNotPermitted;
    if (const auto* session = world.matches->sessionOf(uid)) *reply.mutable_room_session() = *session;
    return CommonRsp::Success;
}

}  // namespace

void addUserStatus(Rpcs& rpcs) {
    rpcs.service("tessel.UserStatusService").add("GetUserRoomInfo", getUserRoomInfo);
}

}  // namespace localserver
