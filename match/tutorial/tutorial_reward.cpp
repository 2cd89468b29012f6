/*
 * Builds the result message for the tutorial's match without asking a server. The player's entry
 * comes first, as winner, with three stars and the items listed in a guide row; the rival's entry
 * follows as loser, with no rewards.
 */
#include "match/tutorial/tutorial_reward.h"

#include "core/content/config_rows.h"
#include "core/content/data_manager.h"

VexMatch3::GameOverRsp tutorialResult(const VexMatch3::PlayerInfo& own, const VexMatch3::PlayerInfo& rival) {
    constexpr int LastStepOfTheMatch = 9, Stars = 3;
    VexMatch3::GameOverRsp result;
    const auto add = [&result](const VexMatch3::PlayerInfo& player, VexMatch3::WonStatus status) {
        VexMatch3::GameOverReward& entry = *result.add_rank_reward();
        *entry.mutable_player_info() = player;
        entry.mutable_player_info()->set_won_status(status);
        return entry.mutable_reward_list();
    };
    auto& rewards = *add(own, VexMatch3::WsWon);
    Common::RewardItem& stars = *rewards.Add();
    stars.set_type(Common::KStar);
    stars.set_id(Common::KStar);
    stars.set_count(Stars);
    // Without that row the player still gets the stars.
    if (const auto row = DataManager::GetConfig<Config::data_12_Guide>(LastStepOfTheMatch))
        for (const Config::Numbers& pair : row->rewrad) {
            // A pair is an item's id and its count. One of another length, or with an id that has
            // no row, is skipped and the rest still count.
            const auto item = pair.size() == 2 ? DataManager::GetConfig<Config::data_00_All>(pair[0]) : nullptr;
            if (!item) continue;
            Common::RewardItem& reward = *rewards.Add();
            reward.set_id(pair[0]);
            reward.set_count(pair[1]);
            // Currencies are numbered alike in both lists.
            if (item->Type == "currency") reward.set_type(static_cast<Common::RewardType>(pair[0]));
        }
    add(rival, VexMatch3::WsLose);
    return result;
}
