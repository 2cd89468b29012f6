#pragma once

#include <utility>

#include "engine/scene/node.h"

/// The prop that a player takes into the next match. Of the other's only its quality can be seen.
class PropChoice {
  public:
    explicit PropChoice(engine::Node& root) : root_(root) {}

    /// False when it showed that already.
    bool Init(int prop, bool shown);
    /// What it shows.
    int prop() const { return now_.first; }

  private:
    engine::Ref<engine::Node> root_;
    /// What it shows, and whether openly. It is told often, and pictures that come anew would flicker.
    std::pair<int, bool> now_;
};
