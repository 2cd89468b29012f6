/*
 * Settles what matches cost and bring. A coin match takes its stake before it starts and leaves a
 * note of it; rewardMatch clears that note once the match is over, and returnStakes pays back the
 * notes that remain. What a human player gains goes both into his account and into the reward list
 * of the match result. payGift stands apart: it charges the giver and books charm and wealth for
 * the two.
 */
#include "localserver/game/match_rewards.h"

#include <nlohmann/json.hpp>

#include "localserver/players/accounts.h"
#include "localserver/players/rewards.h"
#include "localserver/players/robots.h"
#include "localserver/players/seasons.h"
#include "localserver/players/tiers.h"

namespace localserver {
namespace {

constexpr int stars_won = 3, stars_drawn = 2, stars_lost = 1;
constexpr std::uint64_t most_gifts = 999;
constexpr const char* stake = "stake";  // the note of what a running match may win or lose

void rewardRanked(World& world, std::int64_t uid, bool lost, RewardList& list) {
    // The tier follows from the experience before this match is booked, for better or worse.
    const Tables::Json& tier = tierOf(world, cardOf(world, uid).value().level_info().exp());
    if (lost) {
        if (const int taken = addExperience(world, uid, -tier.at("loseExp").get<int>()))
            *list.Add() = describe(world, Item::experience, taken);
        return;
    }
    // Reached by a draw as well as by a win.
    reward(world, uid, Item::experience, tier.at("winExp"), list);
    reward(world, uid, tier.at("otherRewards"), list);
    // Rate is a percentage: at 30 the draws 1 to 30 bring an item. drawItem may still give 0,
    // which means none.
    if (world.draw(1, 100) <= tier.at("Rate").get<int>())
        if (const int item = drawItem(world, tier.at("PropRate"))) reward(world, uid, item, 1, list);
}

void rewardCoins(World& world, std::int64_t uid, const MatchKind& kind, VexMatch3::WonStatus status, RewardList& list) {
    // Cleared whatever the outcome, so that returnStakes has nothing left to give back.
    setNote(world, uid, stake, 0);
    if (status == VexMatch3::WsLose) return;
    // The stake was already taken: with a bet of 100 and a prize of 180 a win pays 180 and books
    // 80 for the season, while a draw pays back 100 and books 0.
    const int coins = status == VexMatch3::WsWon ? prizeOf(world, kind.bet) : kind.bet;
    reward(world, uid, Item::coins, coins, list);
    bookSeason(world, uid, SeasonScore::coins, coins - kind.bet);
}

void count(World& world, std::int64_t uid, const VexMatch3::PlayerInfo& player) {
    const bool won = player.won_status() == VexMatch3::WsWon;
    // The expressions read the row as it was before the update, so longest_streak sees the old
    // streak: 4 becomes 5 on a win and 0 on a loss or draw, as ?2 is then 0.
    world.database.run(
        "UPDATE accounts SET played = played + 1, won = won + ?2, streak = (streak + 1) * ?2, "
        "longest_streak = max(longest_streak, (streak + 1) * ?2), highest_score = max(highest_score, ?3) "
        "WHERE uid = ?1",
        uid, won, player.score());
}

}  // namespace

int prizeOf(const World& world, int bet) {
    for (const std::vector<int>& offer : world.tables.define(10003))
        if (offer.at(0) == bet) return offer.at(1);
    return 0;
}

bool takeStake(World& world, std::int64_t uid, int bet) {
    if (!take(world, uid, Currency::coins, bet)) return false;
    // Noted only after the coins are gone, so nobody gets back what he hasn't paid.
    setNote(world, uid, stake, bet);
    return true;
}

void returnStakes(World& world) {
    for (const Database::Row& row : world.database.run("SELECT uid, value FROM notes WHERE name = ?", stake))
        give(world, row.number(0), Currency::coins, row.real(1));
    // Deleted after paying, or the next call would pay the same stakes again.
    world.database.run("DELETE FROM notes WHERE name = ?", stake);
}

void rewardMatch(World& world, const MatchKind& kind, VexMatch3::GameOverRsp& result) {
    if (kind.type == Common::GptInvitation) return;  // among friends nothing counts
    for (VexMatch3::GameOverReward& entry : *result.mutable_rank_reward()) {
        const VexMatch3::PlayerInfo& player = entry.player_info();
        const std::int64_t uid = player.usr_basic_info().uid();
        if (isRobot(uid)) continue;
        count(world, uid, player);
        RewardList& list = *entry.mutable_reward_list();
        const VexMatch3::WonStatus status = player.won_status();
        const bool lost = status == VexMatch3::WsLose;
        if (kind.type == Common::GptCoin) {
            rewardCoins(world, uid, kind, status, list);
        } else {
            rewardRanked(world, uid, lost, list);
        }
        // Stars open new features: they are for playing, not for leaving.
        if (!player.player_status().quit())
            reward(world, uid, Item::stars,
                   lost                         ? stars_lost
                   : status == VexMatch3::WsWon ? stars_won
                                                : stars_drawn,
                   list);
        const std::int64_t prop = player.props().props_kind();
        const Tables::Json* row = world.tables.row("01_Prop", prop);
        // Only a loser uses up his prop, and only one that the table knows and doesn't mark as
        // free.
        if (lost && row && row->at("free") != 1) takeItems(world, uid, prop, 1);
    }
}

RetCode payGift(World& world, std::int64_t from, std::int64_t to, std::int64_t gift, std::uint64_t amount) {
    const Tables::Json* row = world.tables.row("14_gamegift", gift);
    if (!row || amount < 1 || amount > most_gifts) return CommonRsp::RequestReject;
    const auto count = static_cast<std::int64_t>(amount);
    const Tables::Json& cost = row->at("Cost");
    // Nothing is booked for either side until the price is paid: three gifts at 20 cost 60, and a
    // refusal returns its code here.
    if (const RetCode code = pay(world, from, cost.at(0), cost.at(1).get<std::int64_t>() * count)) return code;
    const std::int64_t charm = row->at("charm").get<std::int64_t>() * count,
                       wealth = row->at("wealth").get<std::int64_t>() * count;
    world.database.run("UPDATE accounts SET charm = charm + ? WHERE uid = ?", charm, to);
    world.database.run("UPDATE accounts SET wealth = wealth + ? WHERE uid = ?", wealth, from);
    bookSeason(world, to, SeasonScore::charm, charm);
    bookSeason(world, from, SeasonScore::wealth, wealth);
    return CommonRsp::Success;
}

}  // namespace localserver
