#pragma once

#include <memory>

#include "lobby/ladder/season_reward.h"
#include "ui/lists/scroll_view_general.h"
#include "ui/panels/closable_ctrl.h"

namespace HotFixProject::Controller {

/// What the season ends with, for every big tier: the lowest one at the bottom.
class SeasonCtrl final : public ClosableCtrl {
  public:
    static constexpr const char* ClassName = "SeasonCtrl";

    void Init() override;
    void Open() override;

  private:
    class Pack final : public BaseItem {
      public:
        void Awake() override;
        void Init(int bigTier, int gift);

      private:
        std::unique_ptr<SeasonPack> rewards_;
    };

    void LoadReword();
    void place();

    std::unique_ptr<ScrollView_General<Pack>> packs_;
};

}  // namespace HotFixProject::Controller
