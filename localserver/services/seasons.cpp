#include "localserver/players/seasons.h"

#include <nlohmann/json.hpp>

#include "localserver/players/accounts.h"
#include "localserver/players/items.h"
#include "localserver/players/overdue.h"
#include "localserver/players/rewards.h"
#include "localserver/players/robots.h"
#include "localserver/players/tiers.h"
#include "localserver/services/services.h"

namespace localserver {
namespace {

constexpr int received = 2;
constexpr int best_players = 3;

RetCode getServerTime(World& world, std::int64_t, const ::Season::GetSeverTimeReq&, ::Season::GetSeverTimeRsp& reply) {
    reply.set_timestamp(world.clock() * 1000000);
    return CommonRsp::Success;
}

RetCode getLatestSeason(World& world, std::int64_t, const ::Season::GetLatestGameSeasonReq&,
                        ::Season::GetLatestGameSeasonRsp& reply) {
    const SeasonTimes season = currentSeason(world);
    reply.set_season_id(season.id);
    reply.set_last_season_start(static_cast<std::int32_t>(season.last_start));
    reply.set_latest_season_start(static_cast<std::int32_t>(season.start));
    reply.set_next_season_start(static_cast<std::int32_t>(season.next_start));
    return CommonRsp::Success;
}

RetCode getSeasonRecord(World& world, std::int64_t uid, const ::Season::GetGameSeasonRcdReq&,
                        ::Season::GetGameSeasonRcdRsp& reply) {
    *reply.mutable_season_record() = seasonRecord(world, uid);
    // Whoever comes with experience from before is in this season with it, also if he plays no match.
    if (const int highest = reply.season_record().latest_highest_exp(); highest > 0)
        bookSeason(world, uid, SeasonScore::experience, highest);
    const std::int64_t last_season = currentSeason(world).last_start;
    scoreRobots(world, last_season);
    for (const Database::Row& row :
         world.database.run("SELECT uid, exp FROM seasons WHERE start = ? AND exp > 0 ORDER BY exp DESC, uid LIMIT ?",
                            last_season, best_players)) {
        ::Season::UserSeasonRank& rank = *reply.add_rank_list();
        *rank.mutable_user_info() = cardOf(world, row.number(0)).value();
        rank.set_score(static_cast<std::int32_t>(row.number(1)));
    }
    return CommonRsp::Success;
}

RetCode receiveReward(World& world, std::int64_t uid, const ::Season::ReceiveGameSeasonRewardReq&,
                      ::Season::ReceiveGameSeasonRewardRsp& reply) {
    const SeasonTimes season = currentSeason(world);
    const ::Season::GameSeasonRcd record = seasonRecord(world, uid);
    if (record.last_highest_exp() <= 0 || record.is_received() == received)
        return CommonRsp::CommonErrorNotUpToStandardNotReceived;
    const int big_tier = tierOf(world, record.last_highest_exp()).at("Segment");
    const Tables::Json& packs = world.tables.row("13_SeasonReward", record.season_id())->at("Rewards");
    reward(world, uid, packs.at(static_cast<size_t>(big_tier)).at("value").at(1), 1, *reply.mutable_reward_list());
    // A season's frame is worn through the next one.
    for (const Common::RewardItem& item : reply.reward_list()) {
        if (item.type() == Common::KAvatarFrame) endItem(world, uid, item.id(), season.next_start);
        if (item.type() == Common::KMedal) noteMedal(world, uid, item.id(), season.last_start);
    }
    world.database.run("UPDATE seasons SET received = ? WHERE uid = ? AND start = ?", received, uid, season.last_start);
    return CommonRsp::Success;
}

}  // namespace

void addSeasons(Rpcs& rpcs) {
    rpcs.service("season.GameSeasonService")
        .add("GetSeverTime", getServerTime)
        .add("UserGetLatestGameSeason", getLatestSeason)
        .add("GetGameSeasonRcd", getSeasonRecord)
        .add("ReceiveGameSeasonReward", receiveReward);
}

}  // namespace localserver
