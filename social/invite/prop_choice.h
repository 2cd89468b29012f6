#pragma once

#include "engine/scene/node.h"

/// The prop that a player takes into the next match. Of the other's only its quality can be seen.
class PropChoice {
  public:
    explicit PropChoice(engine::Node& root) : root_(root) {}

    void Init(int prop, bool shown) const;

  private:
    engine::Ref<engine::Node> root_;
};
