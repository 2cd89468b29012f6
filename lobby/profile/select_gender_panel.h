#pragma once

#include "engine/scene/node.h"

/// The dialog in which the player says whether he is a boy or a girl.
class SelectGenderPanel {
  public:
    explicit SelectGenderPanel(engine::Node& root);

    void Open();
    void Close() { gameObject->setActive(false); }

  private:
    void show(int chosen);

    engine::Ref<engine::Node> gameObject;
};
