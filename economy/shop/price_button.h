#pragma once

#include <functional>
#include <optional>

#include "economy/shop/price.h"
#include "engine/elements/controls.h"

/// A button with a price on it: gold for coins, blue for diamonds, and covered while the player cannot pay.
class PriceButton {
  public:
    /// What the template calls the cover, and the hidden faces of the two currencies.
    struct Parts {
        const char *cover, *gold, *blue;
    };

    PriceButton(engine::Node& button, const Parts& parts, std::function<void(const Price&)> buy, float interval = .5f);
    PriceButton(const PriceButton&) = delete;
    PriceButton& operator=(const PriceButton&) = delete;

    /// Without a price there is no button.
    void Init(std::optional<Price> price);
    /// After a change of the balances; what is sold out stays covered, whatever the player has.
    void Change(bool soldOut = false);
    /// A text in place of the price, without its sign.
    void write(const std::string& text) const;
    engine::Node& node() const { return *button_; }

  private:
    engine::Ref<engine::Node> button_;
    Parts parts_;
    std::optional<Price> price_;
};
