/*
 * Sends the two ranking requests and passes each answer to the caller's callback, keeping nothing
 * between calls.
 */
#include "progress/ranking_list_part.h"

#include <utility>

#include "account/account_link.h"
#include "net/clients/rank.h"

RankingListPart& RankingListPart::ins() {
    static RankingListPart part;
    return part;
}

void RankingListPart::GetRankList(Rank::RankingType id, std::function<void(const std::vector<Row>&)> func) {
    Rank::RankListReq request;
    request.set_ranking_type(id);
    GClientRank::GetRankList(std::move(request),
                             [func = std::move(func)](const std::shared_ptr<Rank::RankListRsp>& reply) {
                                 std::vector<Row> rows;
                                 // Each row points into the reply and shares its ownership, so
                                 // rows can be kept after this callback without copying them.
                                 if (reply)
                                     for (const Rank::RankListContent& row : reply->rank_list())
                                         rows.emplace_back(reply, &row);
                                 // Runs in either case, with an empty list when no reply came, so
                                 // the caller isn't left waiting; the failure is shown afterwards.
                                 func(rows);
                                 if (!reply) toastFailure(reply);
                             });
}

void RankingListPart::GetUserRank(Rank::RankingType id, std::function<void(int)> func) {
    Rank::GetCurrentRankReq request;
    request.set_ranking_type(id);
    GClientRank::GetCurrentRank(std::move(request),
                                [func = std::move(func)](const std::shared_ptr<Rank::GetCurrentRankRsp>& reply) {
                                    // Only a missing reply becomes -1, and unlike in GetRankList()
                                    // no failure is shown here.
                                    func(reply ? reply->index() : -1);
                                });
}
