#pragma once

#include "engine/elements/image.h"
#include "engine/scene/node.h"
#include "protocol/common/common.pb.h"

/// A player's head with his flag, his tier and his frame. Hidden until it is filled for the first time.
class HeadPanel {
  public:
    explicit HeadPanel(engine::Node& root);

    /// `def` shows the plain frame; without a card everything is as for a new player.
    void LoadInterface(const Common::UserBasicInfo* info, bool def = false);

  private:
    engine::Ref<engine::Image> head_, country_, segment_, frame_;
};
