#pragma once

#include "core/content/config_rows.h"
#include "ui/lists/base_item.h"

namespace Game {

/// A gift with its price, to be chosen: reports "info" with its id. "updata" makes it look at the player's balance
/// anew.
class GiftbtnItem final : public BaseItem {
  public:
    void Awake() override;
    void Init(const Config::data_14_gamegift& gift);
    void ReceiveEvent(const std::string& event, const engine::Data& data) override;

  private:
    /// Only what the player can pay can be chosen.
    void ManageButotn();

    int id_ = 0;
    Config::Numbers cost_;
};

}  // namespace Game
