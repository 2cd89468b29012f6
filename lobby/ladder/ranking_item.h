#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <utility>

#include "core/hub/frame_hub.h"
#include "protocol/account/rank.pb.h"
#include "protocol/common/common.pb.h"
#include "ui/lists/ny_scrollview.h"
#include "ui/look/tweens.h"

/// Somebody's place in a ranking.
struct RankRow {
    using ShowCard = std::function<void(const Common::UserBasicInfo& card)>;

    std::int64_t uid, score;
    /// Brings his card, at once or later.
    std::function<void(ShowCard show)> askCard;
};

/// A row of a ranking, from the fourth place on. The first ones slide in one after the other.
class RankingItem final : public ny_ScrollviewItem {
  public:
    static constexpr int SlidingRows = 10;
    static constexpr float SlidePause = .1f;

    RankingItem(Rank::RankingType board, RankRow player) : board_(board), player_(std::move(player)) {}
    ~RankingItem() override { OnRecycle(); }

    void RefreshData(engine::Node& view) override;
    void OnRecycle() override;

  private:
    void showCard(const Common::UserBasicInfo& card);
    void slideIn(engine::Node& point);

    Rank::RankingType board_;
    RankRow player_;
    /// It slides in only once.
    bool arrived_ = false;
    std::shared_ptr<tweenPosition> slide_;
    nyFramework::Timers timers_;
};
