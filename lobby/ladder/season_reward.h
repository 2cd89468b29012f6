#pragma once

#include "ui/lists/base_item.h"
#include "ui/lists/scroll_view_multi.h"

/// A reward on its plate, with its number unless there is only ever one.
class SeasonReward final : public BaseItem {
  public:
    void Awake() override {}
    void Init(int id, int count);
};

/// What a pack holds that a season ends with.
class SeasonPack {
  public:
    /// The plates stand in `content`, which lies beside their template.
    SeasonPack(engine::Node& content, engine::Node& plate);

    SetView& setView() { return plates_.setView; }
    /// Shows a row of the table of gifts; returns how many rewards it has.
    std::size_t show(int gift);

  private:
    ScrollView_Multi<SeasonReward> plates_;
};
