#pragma once

#include "net/rpc/rpc.h"
#include "protocol/match/tessel.pb.h"

struct GClientUserStatus {
    static constexpr RpcService service{"tessel.UserStatusService", "Tessel"};

    static constexpr Rpc<Tessel::GetUserRoomStatusReq, Tessel::GetUserRoomStatusResp> GetUserRoomStatus{
        service, "GetUserRoomStatus"};
    static constexpr Rpc<Tessel::SetUserRoomStatusReq, Tessel::SetUserRoomStatusResp> SetUserRoomStatus{
        service, "SetUserRoomStatus"};
    static constexpr Rpc<Tessel::DeleteUserRoomStatusReq, Tessel::DeleteUserRoomStatusResp> DeleteUserRoomStatus{
        service, "DeleteUserRoomStatus"};
    static constexpr Rpc<Tessel::GetUserInstanceIdReq, Tessel::GetUserInstanceIdResp> GetUserInstanceId{
        service, "GetUserInstanceId"};
    static constexpr Rpc<Tessel::SetUserInstanceIdReq, Tessel::SetUserInstanceIdResp> SetUserInstanceId{
        service, "SetUserInstanceId"};
    static constexpr Rpc<Tessel::DeleteUserInstanceIdReq, Tessel::DeleteUserInstanceIdResp> DeleteUserInstanceId{
        service, "DeleteUserInstanceId"};
    static constexpr Rpc<Tessel::GetUserRoomInfoReq, Tessel::GetUserRoomInfoResp> GetUserRoomInfo{service,
                                                                                                  "GetUserRoomInfo"};
};
