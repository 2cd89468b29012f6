/*
 * Describes the calls that fetch a game server or leave it, match quickly, end a room, and record
 * who is in one.
 */
#pragma once

#include "net/rpc/rpc.h"
#include "protocol/match/game_match.pb.h"

struct GClientGameMatchService {
    static constexpr RpcService service{"game_match.GameMatchService", "GameMatch"};

    static constexpr Rpc<GameMatch::FetchGameServerRequest, GameMatch::FetchGameServerResponse> FetchGameServer{
        service, "FetchGameServer"};
    static constexpr Rpc<GameMatch::ExitGameServerRequest, GameMatch::ExitGameServerResponse> ExitGameServer{
        service, "ExitGameServer"};
    static constexpr Rpc<GameMatch::RoomOverReq, GameMatch::RoomOverRsp> RoomOver{service, "RoomOver"};
    /* The text is spelled like the constant but stands on its own: renaming the constant leaves
       the called method as it is, changing the text does not. */
    static constexpr Rpc<GameMatch::QuickMatchGameRequest, GameMatch::QuickMatchGameResponse> QuickMatchGameSever{
        service, "QuickMatchGameSever"};
    static constexpr Rpc<GameMatch::UserLeaveRoomInternalReq, GameMatch::UserLeaveRoomInternalResp>
        UserLeaveRoomInternal{service, "UserLeaveRoomInternal"};
    static constexpr Rpc<GameMatch::UserSetInRoomInternalReq, GameMatch::UserSetInRoomInternalResp>
        UserSetInRoomInternal{service, "UserSetInRoomInternal"};
};
