#pragma once

#include <string>

#include "engine/scene/node.h"

/// Finds a player by his number and shows his card.
class LookUidMenu {
  public:
    explicit LookUidMenu(engine::Node& root);
    void Open();

  private:
    void look(const std::string& text);

    engine::Ref<engine::Node> root_;
};
