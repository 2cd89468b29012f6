#pragma once

#include <vector>

#include "engine/scene/node.h"
#include "ui/lists/scroll_view_multi.h"

/// A map on another player's washing lines.
class OthersMapItem final : public BaseItem {
  public:
    void Awake() override {}
    /// 0 for a map that he has not put together.
    void show(int map);
};

/// The maps that another player has put together.
class OthersMaps {
  public:
    explicit OthersMaps(engine::Node& root);
    void LoadInterface(const std::vector<int>& maps);

    engine::Node& node() const { return *gameObject; }

  private:
    engine::Ref<engine::Node> gameObject;
    ScrollView_Multi<OthersMapItem> list_;
};
