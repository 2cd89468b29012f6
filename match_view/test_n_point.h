#pragma once

#include "engine/scene/component.h"
#include "engine/scene/node.h"

/// A tool for whoever draws the ways of effects: beside the middle of "p1" and "p2", children of its node, it shows
/// with "P3" the point through which an arc between them goes.
class test_nPoint final : public engine::Component {
  public:
    /// So many lengths of the way away from it, to its right when it leads up and to its left when it leads down.
    static engine::Vec2 get_points_n(engine::Vec2 p1, engine::Vec2 p2, float n);

    float nValue = .5f;

  private:
    void update(float seconds) override;
};
