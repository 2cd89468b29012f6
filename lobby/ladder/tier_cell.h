#pragma once

#include "engine/base/geometry.h"
#include "progress/segment_part.h"
#include "ui/lists/base_item.h"

/// A tier of the ladder: the experience that it takes, what it gives, and the button that collects that.
class TierCell final : public BaseItem {
  public:
    /// Reported with the tier when the player collects its reward.
    static constexpr const char* Collect = "segment";

    void Awake() override;
    void Init(const SegmentPart::Tier& tier);
    /// Collected, to be collected, or out of reach.
    void LoadInterface();

  private:
    void showRewards() const;

    SegmentPart::Tier data_;
    engine::Color numberColor_;
};
