#pragma once

#include <memory>
#include <vector>

#include "lobby/ladder/rank_board.h"
#include "progress/ranking_list_part.h"
#include "ui/look/head_panel.h"
#include "ui/panels/screen_ctrl.h"

namespace HotFixProject::Controller {

/// The leaderboards: the best three on a podium, those behind them in a list, and the player himself below.
class RankingListCtrl final : public ScreenCtrl {
  public:
    static constexpr const char* ClassName = "RankingListCtrl";

    void Init() override;
    void Open() override;
    void Close() override;

  private:
    using Rows = std::vector<RankingListPart::Row>;

    void bindTabs();
    void LoadRankList();
    void showBoard(const Rows& rows);
    /// Asks for his place when he is not among the best.
    void LoadUserRank(const Rows& rows);
    void showOwnPlace(int place, std::int64_t score);
    void showOwnCard();

    Rank::RankingType type = Rank::Exp;
    std::unique_ptr<RankBoard> board_;
    std::unique_ptr<HeadPanel> ownHead_;
};

}  // namespace HotFixProject::Controller
