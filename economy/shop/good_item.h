#pragma once

#include <optional>

#include "economy/sdk/coffer.h"
#include "ui/lists/base_item.h"

/// Diamonds for money. The larger the heap, the more it shows.
class GoodItem final : public BaseItem {
  public:
    void Awake() override;
    /// One of `count` goods, which come in ascending order.
    void Init(const SDK::Goods& goods, int count);

  private:
    std::optional<SDK::Goods> gooddata;
};
