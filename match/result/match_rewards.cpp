/*
 * Adds the coins, experience and wool of a finished match to the player's local balances, reward
 * by reward, and passes over other kinds.
 */
#include "match/result/match_rewards.h"

#include "account/events/apps_flyer.h"
#include "account/user_part.h"
#include "core/tools/kept.h"
#include "core/tools/loger.h"
#include "core/tools/message_dump.h"
#include "match/search/match_part.h"
#include "progress/season_part.h"

void takeRewards(const VexMatch3::GameOverReward& own) {
    MatchPart& match = MatchPart::ins();
    for (const Common::RewardItem& reward : own.reward_list()) {
        Loger::Debug(AUtils::PrintInfo(reward));
        const int count = reward.count();
        switch (reward.type()) {
            case Common::KCoin:
                UserPart::Coin(keptSum(UserPart::Coin(), count));
                // Coins from any other kind of match reach the balance but not the season's count.
                if (match.gamePlayType != Common::GptCoin) break;
                // Who came back into his match has forgotten its bet, which the prize tells; a draw gives it back.
                if (match.coinCount <= 0)
                    match.coinCount =
                        own.player_info().won_status() == VexMatch3::WsDraw ? count : static_cast<int>(count / 1.6);
                // Only the gain counts: a prize of 160 on a bet of 100 adds 60, and a draw that
                // returns 100 adds 0. A bet worked out here stays in coinCount, where the result
                // screen reads it.
                SeasonPart::ins().lastestCoin += std::int64_t{count} - match.coinCount;
                break;
            case Common::KExp:
                UserPart::EXP(keptSum(UserPart::EXP(), count));
                SDK::AppsFlyer::UpdateExp();
                break;
            case Common::KWool:
                UserPart::XCoin(UserPart::XCoin() + count);
                break;
            default:
                break;
        }
    }
}
