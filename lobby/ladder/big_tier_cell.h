#pragma once

#include <memory>
#include <vector>

#include "lobby/ladder/tier_cell.h"
#include "ui/lists/scroll_view_general.h"

/// Tiers that belong together, one above the other, over a banner with their common name.
class BigTierCell final : public BaseItem {
  public:
    static constexpr int Size = 4;
    /// How high the banner is, and each tier; as the template draws them.
    struct Heights {
        float banner, tier;
        explicit Heights(const engine::Node& cell);
    };

    void Awake() override;
    /// Shows the banner and leaves room for the tiers.
    void Init(int id, std::vector<SegmentPart::Tier> tiers);
    /// False when no tier was left to add.
    bool addTier();
    void LoadInterface();

  private:
    int id_ = 0;
    std::vector<SegmentPart::Tier> tiers_;
    std::unique_ptr<ScrollView_General<TierCell>> viewlist;
};
