#pragma once

#include <string>

#include "engine/elements/text.h"
#include "protocol/common/common.pb.h"
#include "ui/lists/scroll_view_multi.h"

/// One number of a player's statistics.
class CareerItem final : public BaseItem {
  public:
    void Awake() override {}
    void show(int label, const std::string& value);
};

/// What a player has achieved in his matches.
class CareerMenu {
  public:
    explicit CareerMenu(engine::Node& root);
    void LoadInterface(const Common::GameInfo& gamedata);

    engine::Node& node() const { return *gameObject; }

  private:
    engine::Ref<engine::Node> gameObject;
    ScrollView_Multi<CareerItem> list_;
};
