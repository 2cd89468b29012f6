#pragma once

#include <array>

#include "economy/shop/price_button.h"

/// The dialog that sells a pack of a prop, for one of two prices. It stays open for the next pack.
class PropBuying {
  public:
    explicit PropBuying(engine::Node& dialog);

    void Open(int prop);
    /// The player has become richer or poorer.
    void Change();

  private:
    PriceButton priceButton(const char* path);

    engine::Ref<engine::Node> dialog_;
    int prop_ = 0;
    /// The one in the middle is for props that have one price.
    std::array<PriceButton, 3> buttons_;
};
