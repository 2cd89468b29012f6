#pragma once

#include <functional>
#include <vector>

#include "core/hub/frame_hub.h"
#include "match_view/gifts/gift_pool.h"
#include "match_view/gifts/gift_sheet.h"

namespace Game {

/// Gifts on a match's screen: a button for each other player, the sheet to choose from, and the gifts that fly.
class game_gift {
  public:
    using Send = std::function<void(std::int64_t uid, int gift)>;
    /// `targets` has a button for each seat, in their order.
    game_gift(engine::Node& root, engine::Node& targets, Send send);

    /// Those who sit there now, in the order of their seats.
    void LoadPlayerInfo(const std::vector<Common::UserBasicInfo>& players);
    void UpdataCost() { sheet_.UpdataCost(); }
    /// Why a gift was refused.
    void OpenError(int code);
    void CloseSheet() { sheet_.Close(); }

    gift_pool pool;
    /// Runs before the sheet opens.
    std::function<void()> opening;

  private:
    engine::Ref<engine::Node> error_, targets_;
    gift_sheet sheet_;
    nyFramework::Timers timers_;
};

}  // namespace Game
