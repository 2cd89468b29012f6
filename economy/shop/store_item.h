#pragma once

#include <array>
#include <memory>

#include "core/hub/frame_hub.h"
#include "economy/shop/price_button.h"
#include "economy/shop/store_part.h"
#include "ui/lists/base_item.h"

/// A thing on its shelf, with a tag for each of its prices.
class StoreItem final : public BaseItem {
  public:
    /// Carry the row's id; the row may be had for two prices.
    static constexpr const char *FirstPrice = "buy0", *SecondPrice = "buy1", *Describe = "des";
    /// Balances, limits or what the player owns have changed.
    static constexpr const char* Change = "change";

    void Awake() override;
    void Init(const StorePart::Row& row);
    void ReceiveEvent(const std::string& event, const engine::Data& data) override;

  private:
    void dress(const std::string& type);
    /// Some rows can be had for watching a film, too.
    void showAdvertButton();
    void refresh();
    /// Until what is sold out can be bought again.
    void countDown();

    StorePart::Row data_;
    std::array<std::unique_ptr<PriceButton>, 2> prices_;
    engine::Ref<engine::Node> advert_;
    nyFramework::Timers timers_;
};
