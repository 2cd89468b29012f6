#pragma once

#include "net/rpc/rpc.h"
#include "protocol/account/rank.pb.h"

struct GClientRank {
    static constexpr RpcService service{"rank.RankListService", "Rank"};

    static constexpr Rpc<Rank::RankListReq, Rank::RankListRsp> GetRankList{service, "GetRankList"};
    static constexpr Rpc<Rank::GetCurrentRankReq, Rank::GetCurrentRankRsp> GetCurrentRank{service, "GetCurrentRank"};
};
