/*
 * Describes the calls for experience, levels and stars.
 */
#pragma once

#include "net/rpc/rpc.h"
#include "protocol/account/exp_level.pb.h"

struct GClientExpLevel {
    static constexpr RpcService service{"exp_level.ExpLevelService", "ExpLevel"};

    /* AddExp, UpdateExp and GetExpLevel share the reply ExpLevelRsp, so a change to that message
       reaches all three; GetUsersExp and AddStar have their own. */
    static constexpr Rpc<ExpLevel::AddExpReq, ExpLevel::ExpLevelRsp> AddExp{service, "AddExp"};
    static constexpr Rpc<ExpLevel::UpdateExpReq, ExpLevel::ExpLevelRsp> UpdateExp{service, "UpdateExp"};
    static constexpr Rpc<ExpLevel::GetExpLevelReq, ExpLevel::ExpLevelRsp> GetExpLevel{service, "GetExpLevel"};
    static constexpr Rpc<ExpLevel::GetUsersExpReq, ExpLevel::GetUsersExpRsp> GetUsersExp{service, "GetUsersExp"};
    static constexpr Rpc<ExpLevel::AddStarReq, ExpLevel::AddStarRsp> AddStar{service, "AddStar"};
};
