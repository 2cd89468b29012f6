#pragma once

#include <cstdint>

#include "engine/elements/image.h"
#include "engine/elements/text.h"
#include "ui/lists/scroll_view_multi.h"

/// A medal with the month in which its season began.
class MedalItem final : public BaseItem {
  public:
    void Awake() override {}
    void show(int medal, std::int64_t seasonStart);
};

/// The medals that a player has won, one for each season.
class MedalMenu {
  public:
    explicit MedalMenu(engine::Node& root);

    /// Of another player or of the own one: the messages differ in nothing but their names.
    template <class Medals>
    void LoadInterface(const Medals& medals) {
        list_.Clear();
        for (const auto& medal : medals) list_.Add()->show(medal.medal_id(), medal.season_start());
    }

    engine::Node& node() const { return *gameObject; }

  private:
    engine::Ref<engine::Node> gameObject;
    ScrollView_Multi<MedalItem> list_;
};
