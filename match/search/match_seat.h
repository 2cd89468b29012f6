#pragma once

#include "engine/scene/node.h"
#include "protocol/common/common.pb.h"
#include "ui/look/head_panel.h"

/// A player's place before a match: who he is, or a mark while nobody has taken it.
class MatchSeat {
  public:
    explicit MatchSeat(engine::Node& root) : root_(root), head_(root.at("Head")) {}
    /// None: the place is free.
    void show(const Common::UserBasicInfo* player);

  private:
    engine::Ref<engine::Node> root_;
    HeadPanel head_;
};
