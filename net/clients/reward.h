#pragma once

#include "net/rpc/rpc.h"
#include "protocol/account/reward.pb.h"

struct GClientReward {
    static constexpr RpcService service{"reward.RewardService", "Reward"};

    static constexpr Rpc<Reward::GetRewardReq, Reward::GetRewardRsp> GetReward{service, "GetReward"};
    static constexpr Rpc<Reward::GetGameOverRewardReq, Reward::GetGameOverRewardRsp> GetGameOverReward{
        service, "GetGameOverReward"};
};
