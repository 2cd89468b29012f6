#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "protocol/common/common.pb.h"
#include "ui/lists/base_item.h"
#include "ui/lists/scroll_view_multi.h"
#include "ui/look/ny_spineer.h"

/// Emotes on a match's screen: the sheet to choose from, and a place over every seat where one plays.
class ExpressionPenel {
  public:
    /// `send` hears what the player has chosen, which plays over his own seat already.
    ExpressionPenel(engine::Node& root, std::function<void(int emote)> send);

    /// Those who sit there now, in the order of their seats.
    void LoadPlayerInfo(const std::vector<Common::UserBasicInfo>& players);
    /// Over the player's seat, in place of one that still plays there.
    void Play(std::int64_t uid, int emote);
    void CloseSheet() { sheet_->setActive(false); }

    /// Runs before the sheet opens.
    std::function<void()> opening;

  private:
    class ExpressionItem final : public BaseItem {
      public:
        void Awake() override;
        void Init(int emote);

      private:
        int id = 0;
    };
    /// A seat's place.
    struct AmiationItem {
        std::int64_t Uid = 0;
        std::unique_ptr<ny_spineer> nys;
    };

    engine::Ref<engine::Node> sheet_;
    ScrollView_Multi<ExpressionItem> list;
    std::vector<AmiationItem> Playerlist;
};
