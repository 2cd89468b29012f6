#include "localserver/players/accounts.h"
#include "localserver/players/robots.h"
#include "localserver/players/seasons.h"
#include "localserver/services/services.h"
#include "protocol/account/rank.pb.h"

namespace localserver {
namespace {

constexpr int longest_list = 100;

/// Experience is compared as it stands, everything else as gathered in this season.
const std::map<int, std::string> boards = {
    {Rank::Gold, "SELECT uid, coins AS score FROM seasons WHERE start = ?1 AND coins > 0"},
    {Rank::Exp, "SELECT uid, exp AS score FROM accounts WHERE exp > 0 AND ?1 > 0"},
    {Rank::Charm, "SELECT uid, charm AS score FROM seasons WHERE start = ?1 AND charm > 0"},
    {Rank::Wealth, "SELECT uid, wealth AS score FROM seasons WHERE start = ?1 AND wealth > 0"},
};

/// The start of this season, in which the robots take part too.
std::int64_t runningSeason(World& world) {
    const std::int64_t season = currentSeason(world).start;
    scoreRobots(world, season);
    return season;
}

RetCode getRankList(World& world, std::int64_t, const Rank::RankListReq& request, Rank::RankListRsp& reply) {
    if (!boards.contains(request.ranking_type())) return CommonRsp::RequestReject;
    const std::string best = boards.at(request.ranking_type()) + " ORDER BY score DESC, uid LIMIT ?2";
    for (const Database::Row& row : world.database.run(best.c_str(), runningSeason(world), longest_list)) {
        Rank::RankListContent& entry = *reply.add_rank_list();
        *entry.mutable_user_info() = cardOf(world, row.number(0)).value();
        entry.set_score(static_cast<std::int32_t>(row.number(1)));
    }
    return CommonRsp::Success;
}

RetCode getCurrentRank(World& world, std::int64_t uid, const Rank::GetCurrentRankReq& request,
                       Rank::GetCurrentRankRsp& reply) {
    if (!boards.contains(request.ranking_type())) return CommonRsp::RequestReject;
    const std::string place =
        "SELECT place FROM (SELECT uid, row_number() OVER (ORDER BY score DESC, uid) AS place FROM (" +
        boards.at(request.ranking_type()) + ")) WHERE uid = ?2";
    for (const Database::Row& row : world.database.run(place.c_str(), runningSeason(world), uid))
        reply.set_index(static_cast<std::int32_t>(row.number(0)));
    return CommonRsp::Success;
}

}  // namespace

void addRanks(Rpcs& rpcs) {
    rpcs.service("rank.RankListService").add("GetRankList", getRankList).add("GetCurrentRank", getCurrentRank);
}

}  // namespace localserver
