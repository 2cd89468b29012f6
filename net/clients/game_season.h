/*
 * Describes the calls for seasons: the time, the latest season, a season's record and its reward.
 */
#pragma once

#include "net/rpc/rpc.h"
#include "protocol/account/season.pb.h"

struct GClientGameSeason {
    static constexpr RpcService service{"season.GameSeasonService", "Season"};

    static constexpr Rpc<Season::GetSeverTimeReq, Season::GetSeverTimeRsp> GetSeverTime{service, "GetSeverTime"};
    /* The method's name begins with User, its messages don't, so the text can't be derived from
       the types. */
    static constexpr Rpc<Season::GetLatestGameSeasonReq, Season::GetLatestGameSeasonRsp> UserGetLatestGameSeason{
        service, "UserGetLatestGameSeason"};
    static constexpr Rpc<Season::GetGameSeasonRcdReq, Season::GetGameSeasonRcdRsp> GetGameSeasonRcd{service,
                                                                                                    "GetGameSeasonRcd"};
    static constexpr Rpc<Season::ReceiveGameSeasonRewardReq, Season::ReceiveGameSeasonRewardRsp>
        ReceiveGameSeasonReward{service, "ReceiveGameSeasonReward"};
};
