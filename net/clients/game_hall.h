/*
 * Lists the calls of the hall service: rooms are created, joined, set up and left, players invited
 * or kicked, and gifts sent inside a room. Each constant only describes its call; the order in
 * which calls make sense is up to the callers.
 */
#pragma once

#include "net/rpc/rpc.h"
#include "protocol/match/game_hall.pb.h"

struct GClientGameHall {
    static constexpr RpcService service{"game_hall.GameHallService", "GameHall"};

    static constexpr Rpc<GameHall::CreateHallRoomReq, GameHall::CreateHallRoomResp> CreateHallRoom{service,
                                                                                                   "CreateHallRoom"};
    /* Separate from OthersKickPlayer below, with other message types, so a request built for one
       doesn't fit the other. */
    static constexpr Rpc<GameHall::OwnerKickPlayerReq, GameHall::OwnerKickPlayerResp> OwnerKickPlayer{
        service, "OwnerKickPlayer"};
    static constexpr Rpc<GameHall::UserLeaveHallRoomReq, GameHall::UserLeaveHallRoomResp> UserLeaveHallRoom{
        service, "UserLeaveHallRoom"};
    static constexpr Rpc<GameHall::ReBackToHallReq, GameHall::ReBackToHallResp> ReBackToHall{service, "ReBackToHall"};
    static constexpr Rpc<GameHall::GetRoomDataReq, GameHall::GetRoomDataResp> GetRoomData{service, "GetRoomData"};
    static constexpr Rpc<GameHall::GetHallRoomsReq, GameHall::GetHallRoomsResp> GetHallRooms{service, "GetHallRooms"};
    static constexpr Rpc<GameHall::JoinHallRoomReq, GameHall::JoinHallRoomResp> JoinHallRoom{service, "JoinHallRoom"};
    /* The reply ends in Rsp here, while the other calls of this service have Resp. */
    static constexpr Rpc<GameHall::InvitePlayerReq, GameHall::InvitePlayerRsp> InvitePlayer{service, "InvitePlayer"};
    static constexpr Rpc<GameHall::SetRoomPropsReq, GameHall::SetRoomPropsResp> SetRoomProps{service, "SetRoomProps"};
    static constexpr Rpc<GameHall::KeepPlayingGameReq, GameHall::KeepPlayingGameResp> KeepPlayingGame{
        service, "KeepPlayingGame"};
    static constexpr Rpc<GameHall::SetRoomBackGroundReq, GameHall::SetRoomBackGroundResp> SetRoomBackGround{
        service, "SetRoomBackGround"};
    static constexpr Rpc<GameHall::ChangeSpeakerReq, GameHall::ChangeSpeakerResp> ChangeSpeaker{service,
                                                                                                "ChangeSpeaker"};
    static constexpr Rpc<GameHall::OthersKickPlayerReq, GameHall::OthersKickPlayerResp> OthersKickPlayer{
        service, "OthersKickPlayer"};
    /* Gifts go out by three calls, this one, SendPkgGiftsRequest and SendPkgGiftsInRoom, and none
       shares a message with another. */
    static constexpr Rpc<GameHall::SendGiftsInRoomReq, GameHall::SendGiftsInRoomResp> SendGiftsInRoom{
        service, "SendGiftsInRoom"};
    static constexpr Rpc<GameHall::GetRankListInRoomReq, GameHall::GetRankListInRoomResp> GetRankListInRoom{
        service, "GetRankListInRoom"};
    /* Request is part of the method's name, which is why its messages are called
       SendPkgGiftsRequestReq and SendPkgGiftsRequestResp. */
    static constexpr Rpc<GameHall::SendPkgGiftsRequestReq, GameHall::SendPkgGiftsRequestResp> SendPkgGiftsRequest{
        service, "SendPkgGiftsRequest"};
    static constexpr Rpc<GameHall::SendPkgGiftsInRoomReq, GameHall::SendPkgGiftsInRoomResp> SendPkgGiftsInRoom{
        service, "SendPkgGiftsInRoom"};
    static constexpr Rpc<GameHall::GetUserPkgGiftsTimeReq, GameHall::GetUserPkgGiftsTimeResp> GetUserPkgGiftsTime{
        service, "GetUserPkgGiftsTime"};
};
