/*
 * Lists the calls of the live room service: rooms are created, listed, entered and left, and users
 * sit down or stand up in them. The messages come from the protocol header; here they are only
 * paired with method names.
 */
#pragma once

#include "net/rpc/rpc.h"
#include "protocol/social/live_room.pb.h"

struct GClientLiveRoom {
    static constexpr RpcService service{"live_room.LiveRoomService", "LiveRoom"};

    /* The constant is named after the method, which leaves out the Live that its messages carry. */
    static constexpr Rpc<LiveRoom::GetUserLiveRoomInfoReq, LiveRoom::GetUserLiveRoomInfoResp> GetUserRoomInfo{
        service, "GetUserRoomInfo"};
    static constexpr Rpc<LiveRoom::CreateLiveRoomReq, LiveRoom::CreateLiveRoomResp> CreateLiveRoom{service,
                                                                                                   "CreateLiveRoom"};
    static constexpr Rpc<LiveRoom::EnterLiveRoomReq, LiveRoom::EnterLiveRoomResp> EnterLiveRoom{service,
                                                                                                "EnterLiveRoom"};
    static constexpr Rpc<LiveRoom::FetchLiveRoomListReq, LiveRoom::FetchLiveRoomListResp> FetchLiveRoomList{
        service, "FetchLiveRoomList"};
    /* Uses other messages than FetchLiveRoomList, so the two replies have to be read separately. */
    static constexpr Rpc<LiveRoom::RefreshLiveRoomListReq, LiveRoom::RefreshLiveRoomListResp> RefreshLiveRoomList{
        service, "RefreshLiveRoomList"};
    static constexpr Rpc<LiveRoom::UserLeaveLiveRoomReq, LiveRoom::UserLeaveLiveRoomResp> LeaveLiveRoom{
        service, "LeaveLiveRoom"};
    static constexpr Rpc<LiveRoom::LiveRoomSitdownReq, LiveRoom::LiveRoomSitdownResp> LiveRoomSitdown{
        service, "LiveRoomSitdown"};
    static constexpr Rpc<LiveRoom::LiveRoomStandupReq, LiveRoom::LiveRoomStandupResp> LiveRoomStandup{
        service, "LiveRoomStandup"};
    /* Has the same request and reply types as EnterLiveRoom; only the method's name tells them
       apart, so a mix-up would still compile. */
    static constexpr Rpc<LiveRoom::EnterLiveRoomReq, LiveRoom::EnterLiveRoomResp> ReEnterLiveRoom{service,
                                                                                                  "ReEnterLiveRoom"};
    static constexpr Rpc<LiveRoom::GetLiveRoomUserListReq, LiveRoom::GetLiveRoomUserListResp> GetLiveRoomUserList{
        service, "GetLiveRoomUserList"};
    static constexpr Rpc<LiveRoom::ClearLiveRoomUserInfoReq, LiveRoom::ClearLiveRoomUserInfoResp> ClearLiveRoomUserInfo{
        service, "ClearLiveRoomUserInfo"};
};
