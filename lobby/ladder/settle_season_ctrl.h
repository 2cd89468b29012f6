#pragma once

#include <memory>

#include "lobby/ladder/season_reward.h"
#include "progress/season_part.h"
#include "ui/panels/base_panel_ctrl.h"

namespace HotFixProject::Controller {

/// The season is over: who was best in it, and what the player gets for the tier that he has reached.
class SettleSeasonCtrl final : public BasePanelCtrl {
  public:
    static constexpr const char* ClassName = "SettleSeasonCtrl";

    void Init() override;
    void Open() override;
    void Close() override;

  private:
    void LoadInterface();
    void showBest(const SeasonPart::Ranks& best) const;
    void Receive();

    std::unique_ptr<SeasonPack> pack_;
    /// The chest among the rewards; -1 for none.
    int boxid = -1;
};

}  // namespace HotFixProject::Controller
