#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "core/hub/frame_hub.h"
#include "lobby/ladder/big_tier_cell.h"

/// All tiers from below upwards, beside a bar with the player's experience. They come in portions, those around the
/// player first, so that nobody waits for the others.
class Ladder {
  public:
    /// `panel` is the whole screen; `collect` hears which tier's reward the player takes.
    Ladder(engine::Node& panel, std::function<void(const SegmentPart::Tier&)> collect);

    /// Shows anew what has been reached and collected.
    void LoadListView() const;
    /// Puts the marker at the player's experience. Once that has changed, the ladder shows the marker.
    void LoadSlider();
    /// The lowest tiers.
    void showStart() { groups_.SetResetRect(true); }

  private:
    void addGroups();
    void placeGroups();
    void addTier();
    /// How high so much experience stands above the content's lower edge.
    float heightOf(int exp) const;

    engine::Ref<engine::Node> content_;
    BigTierCell::Heights heights_;
    ScrollView_General<BigTierCell> groups_;
    /// Whose tiers are still missing; the next one comes last.
    std::vector<std::shared_ptr<BigTierCell>> unfinished_;
    int shownExp_ = -1;
    nyFramework::Timers timers_;
};
