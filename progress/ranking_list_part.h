#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "core/hub/part_base.h"
#include "protocol/account/rank.pb.h"

/// Asks for the leaderboards.
class RankingListPart final : public PartBase {
  public:
    using Row = std::shared_ptr<const Rank::RankListContent>;

    static RankingListPart& ins();

    /// The best first; nobody when the server does not answer.
    void GetRankList(Rank::RankingType id, std::function<void(const std::vector<Row>& rows)> func);
    /// The player's own place, as the server counts it; -1 when it does not answer.
    void GetUserRank(Rank::RankingType id, std::function<void(int place)> func);

  private:
    RankingListPart() = default;
};
