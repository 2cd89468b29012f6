#pragma once

#include <cstdint>
#include <functional>

#include "engine/scene/node.h"
#include "match_view/gifts/gift_button.h"
#include "protocol/common/common.pb.h"
#include "ui/lists/scroll_view_multi.h"
#include "ui/look/head_panel.h"

namespace Game {

/// All gifts, for the player whose card stands above them.
class gift_sheet {
  public:
    /// `send` hears which gift goes to whom; the sheet has closed by then.
    gift_sheet(engine::Node& root, std::function<void(std::int64_t uid, int gift)> send);

    void Open(const Common::UserBasicInfo& card);
    void Close() { root_->setActive(false); }
    /// The player's balances have changed.
    void UpdataCost() { list_.ToItemEvent("updata"); }

  private:
    engine::Ref<engine::Node> root_;
    HeadPanel head_;
    ScrollView_Multi<GiftbtnItem> list_;
    std::int64_t to_uid = 0;
};

}  // namespace Game
