/*
 * Lists the calls of the game API service: server status, game records, the state and online time
 * of players, and version upgrades. The constants are independent of each other and keep no state,
 * so the header can be included wherever a call is made.
 */
#pragma once

#include "net/rpc/rpc.h"
#include "protocol/match/game_api.pb.h"

struct GClientGameApi {
    /* The package is written gameAPI here and the C++ namespace GameAPI; the text doesn't follow
       from the namespace and must be kept by hand. */
    static constexpr RpcService service{"gameAPI.GameAPIService", "GameAPI"};

    static constexpr Rpc<GameAPI::GameServerStatusReq, GameAPI::GameServerStatusResp> GetGameServerStatus{
        service, "GetGameServerStatus"};
    static constexpr Rpc<GameAPI::GetGameRecordListReq, GameAPI::GetGameRecordListResp> GetGameRecordList{
        service, "GetGameRecordList"};
    /* Stands beside GetGameRecordList with separate messages, so moving a caller from one to the
       other means changing its request and its reading of the reply too. */
    static constexpr Rpc<GameAPI::GetGameRecordListV2Req, GameAPI::GetGameRecordListV2Resp> GetGameRecordListV2{
        service, "GetGameRecordListV2"};
    static constexpr Rpc<GameAPI::AddGameRecordReq, GameAPI::AddGameRecordResp> AddGameRecord{service, "AddGameRecord"};
    static constexpr Rpc<GameAPI::GetRecentOnlineUserListReq, GameAPI::GetRecentOnlineUserListResp>
        GetRecentOnlineUserList{service, "GetRecentOnlineUserList"};
    /* Getting, setting and deleting a player's status are three calls with three pairs of
       messages; a change to what is kept may touch all of them. */
    static constexpr Rpc<GameAPI::GetPlayerGameStatusReq, GameAPI::GetPlayerGameStatusResp> GetPlayerGameStatus{
        service, "GetPlayerGameStatus"};
    static constexpr Rpc<GameAPI::SetPlayerGameStatusReq, GameAPI::SetPlayerGameStatusResp> SetPlayerGameStatus{
        service, "SetPlayerGameStatus"};
    static constexpr Rpc<GameAPI::DeletePlayerGameStatusReq, GameAPI::DeletePlayerGameStatusResp>
        DeletePlayerGameStatus{service, "DeletePlayerGameStatus"};
    static constexpr Rpc<GameAPI::SetUserOnlineTimeReq, GameAPI::SetUserOnlineTimeResp> SetUserOnlineTime{
        service, "SetUserOnlineTime"};
    static constexpr Rpc<GameAPI::GetUserOnlineTimeReq, GameAPI::GetUserOnlineTimeResp> GetUserOnlineTime{
        service, "GetUserOnlineTime"};
    static constexpr Rpc<GameAPI::DeleteUserOnlineTimeReq, GameAPI::DeleteUserOnlineTimeResp> DeleteUserOnlineTime{
        service, "DeleteUserOnlineTime"};
    /* Has no call to set or delete beside it, unlike the online time above. */
    static constexpr Rpc<GameAPI::GetUserTotalOnlineGameTimeReq, GameAPI::GetUserTotalOnlineGameTimeResp>
        GetUserTotalOnlineGameTime{service, "GetUserTotalOnlineGameTime"};
    static constexpr Rpc<GameAPI::GetOtherGamesEntryReq, GameAPI::GetOtherGamesEntryResp> GetOtherGamesEntry{
        service, "GetOtherGamesEntry"};
    static constexpr Rpc<GameAPI::GetGameVersionUpgradeReq, GameAPI::GetGameVersionUpgradeResp> GetGameVersionUpgrade{
        service, "GetGameVersionUpgrade"};
    static constexpr Rpc<GameAPI::SetGameVersionUpgradeReq, GameAPI::SetGameVersionUpgradeResp> SetGameVersionUpgrade{
        service, "SetGameVersionUpgrade"};
    static constexpr Rpc<GameAPI::DeleteGameVersionUpgradeReq, GameAPI::DeleteGameVersionUpgradeResp>
        DeleteGameVersionUpgrade{service, "DeleteGameVersionUpgrade"};
};
