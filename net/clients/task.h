#pragma once

#include "net/rpc/rpc.h"
#include "protocol/account/task.pb.h"

struct GClientTask {
    static constexpr RpcService service{"task.TaskService", "Task"};

    static constexpr Rpc<Task::GetLevelRewardListReq, Task::GetLevelRewardListRsp> GetLevelRewardList{
        service, "GetLevelRewardList"};
    static constexpr Rpc<Task::ReceiveLevelRewardReq, Task::ReceiveLevelRewardRsp> ReceiveLevelReward{
        service, "ReceiveLevelReward"};
};
