#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "core/content/config_row.h"
#include "economy/invite/x_coin_part.h"
#include "ui/lists/scroll_view_dynamic.h"
#include "ui/lists/scroll_view_multi.h"

/// An amount that can be cashed out: so much wool for so many dollars.
struct CashOutTier {
    int wool = 0, dollars = 0;

    static std::vector<CashOutTier> all();
};

/// A cell with such an amount.
class CashOutTierItem final : public BaseItem {
  public:
    /// Reported with the cell's place, and heard with the place of the chosen one.
    static constexpr const char* Click = "click";

    void Awake() override;
    void Init(const CashOutTier& tier);
    void ReceiveEvent(const std::string& event, const engine::Data& data) override;
};

/// A row of the history: one request for money and what has become of it.
class CashOutOrderItem final : public BaseItem {
  public:
    explicit CashOutOrderItem(XCoinPart::Order order) : data_(std::move(order)) {}
    void Awake() override;

  private:
    XCoinPart::Order data_;
};

/// The page on which the player cashes his wool out: the amounts to choose from, and his earlier requests.
class CashOutMenu {
  public:
    /// `choose` hears of an amount that the player can afford.
    CashOutMenu(engine::Node& root, std::function<void(const CashOutTier&)> choose);

    void Open();
    void Close() { root_->setActive(false); }
    void showWool();
    /// There is a request more, so the page reads the history anew when it shows it.
    void forgetHistory() { recordlist.Clear(); }

  private:
    void showTiers();
    void showHistory();
    void click(std::size_t place);
    void load(bool next);

    engine::Ref<engine::Node> root_;
    std::function<void(const CashOutTier&)> choose_;
    const std::vector<CashOutTier> tiers_;
    ScrollView_Multi<CashOutTierItem> giftlist;
    ScrollView_Dynamic recordlist;
    bool loading_ = false;
};
