#pragma once

#include <memory>

#include "core/hub/frame_hub.h"
#include "progress/ranking_list_part.h"
#include "ui/lists/ny_scrollview.h"
#include "ui/look/tweens.h"

/// A row of a leaderboard, from the fourth place on. The first ones slide in one after the other.
class RankingItem final : public ny_ScrollviewItem {
  public:
    static constexpr int SlidingRows = 10;
    static constexpr float SlidePause = .1f;

    RankingItem(Rank::RankingType board, RankingListPart::Row player) : board_(board), player_(std::move(player)) {}
    ~RankingItem() override { OnRecycle(); }

    void RefreshData(engine::Node& view) override;
    void OnRecycle() override;

  private:
    void slideIn(engine::Node& point);

    Rank::RankingType board_;
    RankingListPart::Row player_;
    /// It slides in only once.
    bool arrived_ = false;
    std::shared_ptr<tweenPosition> slide_;
    nyFramework::Timers timers_;
};
