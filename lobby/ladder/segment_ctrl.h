#pragma once

#include <memory>

#include "lobby/ladder/ladder.h"
#include "ui/panels/base_panel_ctrl.h"

namespace HotFixProject::Controller {

/// The lobby's league: the ladder of tiers with its rewards, and the time that is left of the season.
class SegmentCtrl final : public BasePanelCtrl {
  public:
    static constexpr const char* ClassName = "SegmentCtrl";
    /// Brings the lowest tiers into view.
    enum Message { ShowStart = 1 };

    void Init() override;
    void Open() override;
    void Close() override;
    void Destroy() override;
    void OnMessage(int msgId, const engine::Data& msg) override;

  private:
    /// Counts the season down.
    void Updata();

    std::unique_ptr<Ladder> view_;
    std::int64_t shownMinutes_ = -1;
};

}  // namespace HotFixProject::Controller
