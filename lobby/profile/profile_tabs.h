#pragma once

#include <string>
#include <vector>

#include "engine/scene/node.h"

/// The tabs at the bottom of the screens about a player. Each shows its own mark and its own page while it is on.
class ProfileTabs {
  public:
    struct Tab {
        std::string name;
        /// Shown while the tab is on.
        engine::Ref<engine::Node> page;
    };

    /// `menu` holds the toggles; `mark` is the child that shows which one is on.
    ProfileTabs(engine::Node& menu, std::vector<Tab> tabs, const char* mark = "icon");

    void choose(const std::string& name);

  private:
    engine::Ref<engine::Node> menu_;
};
