#pragma once

#include <functional>

#include "engine/scene/node.h"

/// Asks whether the player wants to leave his match. Who has a partner cannot.
class ConfirmPanel {
  public:
    explicit ConfirmPanel(engine::Node& root);

    void Open();
    /// Shows whether he may.
    void Refresh();
    /// What the answers do, besides closing the question.
    void SetButton(std::function<void()> yes, std::function<void()> cancel = {});

  private:
    void allow(bool leaving);

    engine::Ref<engine::Node> gameObject;
};
