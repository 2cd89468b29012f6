#pragma once

#include <vector>

#include "lobby/ladder/ranking_item.h"
#include "ui/lists/ny_scrollview.h"

/// A ranking: the best three on their steps, and those behind them in a list.
class RankBoard {
  public:
    /// The root has the steps in "Top3/Viewport" and the list in "ScrollView", whose last row ends `bottom` above its
    /// lower edge.
    RankBoard(engine::Node& root, float bottom);

    /// The list stands still until its first rows have come.
    void LoadListData(Rank::RankingType board, std::vector<RankRow> rows);
    void Clear();
    bool isEmpty() const { return winners_.empty(); }

  private:
    void showWinner(engine::Node& place, Rank::RankingType board, const RankRow& winner);

    engine::Ref<engine::Node> steps_;
    ny_Scrollview ranklist;
    /// Kept while their cards are on their way.
    std::vector<RankRow> winners_;
    nyFramework::Timers timers_;
};
