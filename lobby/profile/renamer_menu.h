#pragma once

#include <string>

#include "engine/scene/node.h"

/// The dialog in which the player gives himself another name.
class RenamerMenu {
  public:
    explicit RenamerMenu(engine::Node& root);
    void Open();

  private:
    void typed(const std::string& text);
    /// Only a name that he can pay for can be confirmed, and only once at a time.
    void showButton();
    void confirm();

    engine::Ref<engine::Node> gameObject;
    bool asking_ = false;
};
