#include "localserver/players/accounts.h"
#include "localserver/players/robots.h"
#include "localserver/players/seasons.h"
#include "localserver/services/services.h"
#include "protocol/account/rank.pb.h"

namespace localserver {
namespace {

constexpr int longest_list = 100;

/// Experience is compared as it stands, everything else as gathered in this season.
const std::map<int, const char*> boards = {
    {Rank::Gold, "SELECT uid, coins FROM seasons WHERE start = ? AND coins > 0 ORDER BY coins DESC, uid"},
    {Rank::Exp, "SELECT uid, exp FROM accounts WHERE exp > 0 AND ? > 0 ORDER BY exp DESC, uid"},
    {Rank::Charm, "SELECT uid, charm FROM seasons WHERE start = ? AND charm > 0 ORDER BY charm DESC, uid"},
    {Rank::Wealth, "SELECT uid, wealth FROM seasons WHERE start = ? AND wealth > 0 ORDER BY wealth DESC, uid"},
};

std::vector<Database::Row> rowsOf(World& world, Rank::RankingType type) {
    const std::int64_t season = currentSeason(world).start;
    scoreRobots(world, season);
    return world.database.run(boards.at(type), season);
}

RetCode getRankList(World& world, std::int64_t, const Rank::RankListReq& request, Rank::RankListRsp& reply) {
    if (!boards.contains(request.ranking_type())) return CommonRsp::RequestReject;
    for (const Database::Row& row : rowsOf(world, request.ranking_type())) {
        if (reply.rank_list_size() == longest_list) break;
        Rank::RankListContent& entry = *reply.add_rank_list();
        *entry.mutable_user_info() = cardOf(world, row.number(0)).value();
        entry.set_score(static_cast<std::int32_t>(row.number(1)));
    }
    return CommonRsp::Success;
}

RetCode getCurrentRank(World& world, std::int64_t uid, const Rank::GetCurrentRankReq& request,
                       Rank::GetCurrentRankRsp& reply) {
    if (!boards.contains(request.ranking_type())) return CommonRsp::RequestReject;
    int place = 0;
    for (const Database::Row& row : rowsOf(world, request.ranking_type())) {
        ++place;
        if (row.number(0) == uid) reply.set_index(place);
    }
    return CommonRsp::Success;
}

}  // namespace

void addRanks(Rpcs& rpcs) {
    rpcs.service("rank.RankListService").add("GetRankList", getRankList).add("GetCurrentRank", getCurrentRank);
}

}  // namespace localserver
