/// Rewards of the ranked tiers, each once a season.
#include <nlohmann/json.hpp>

#include "localserver/players/accounts.h"
#include "localserver/players/rewards.h"
#include "localserver/players/seasons.h"
#include "localserver/services/services.h"
#include "protocol/account/task.pb.h"

namespace localserver {
namespace {

std::string noteOf(const World& world, int tier) {
    return "tier " + std::to_string(tier) + " of " + std::to_string(currentSeason(world).start);
}

Task::ReceiveStatus statusOf(World& world, std::int64_t uid, const Tables::Json& row, int highest_exp) {
    if (note(world, uid, noteOf(world, row.at("ID")))) return Task::RaReceived;
    return row.at("Exp").get<int>() <= highest_exp ? Task::RaNotReceive : Task::RaUndone;
}

RetCode getLevelRewardList(World& world, std::int64_t uid, const Task::GetLevelRewardListReq&,
                           Task::GetLevelRewardListRsp& reply) {
    const int highest = seasonRecord(world, uid).latest_highest_exp();
    for (const Tables::Json& row : world.tables.rows("02_1_SegmentRewrad")) {
        Task::LevelReward& entry = *reply.add_level_reward_list();
        entry.set_integral(row.at("ID"));
        entry.set_receive_status(statusOf(world, uid, row, highest));
        for (const Tables::Json& pair : row.at("reward"))
            *entry.add_reward_items() = describe(world, pair.at("value").at(0), pair.at("value").at(1));
    }
    return CommonRsp::Success;
}

RetCode receiveLevelReward(World& world, std::int64_t uid, const Task::ReceiveLevelRewardReq& request,
                           Task::ReceiveLevelRewardRsp& reply) {
    const Tables::Json* row = world.tables.row("02_1_SegmentRewrad", request.integral());
    if (!row) return CommonRsp::RequestReject;
    if (statusOf(world, uid, *row, seasonRecord(world, uid).latest_highest_exp()) != Task::RaNotReceive)
        return CommonRsp::CommonErrorNotUpToStandardNotReceived;
    setNote(world, uid, noteOf(world, request.integral()), 1);
    Task::LevelReward& entry = *reply.mutable_level_reward();
    entry.set_integral(request.integral());
    entry.set_receive_status(Task::RaReceived);
    reward(world, uid, row->at("reward"), *entry.mutable_reward_items());
    return CommonRsp::Success;
}

}  // namespace

void addTasks(Rpcs& rpcs) {
    rpcs.service("task.TaskService")
        .add("GetLevelRewardList", getLevelRewardList)
        .add("ReceiveLevelReward", receiveLevelReward);
}

}  // namespace localserver
