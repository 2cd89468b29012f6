#pragma once

#include <string>

#include "core/hub/part_mgr.h"
#include "engine/elements/text.h"
#include "engine/scene/node.h"

/// The bar above lobby screens: coins and diamonds that count up when they grow, and ways back, to the store and to the
/// exchange.
class BalanceBar final : public IPartListener {
  public:
    /// `panel` is the class of the panel that it closes.
    BalanceBar(engine::Node& root, bool canReturn, std::string panel);
    ~BalanceBar() override { Clear(); }

    void OnPartEvent(PartEvent e, const engine::Data& data) override;
    /// Both stop counting.
    void Clear();

    void ReturnEvent();
    void OpenStoreEvent();
    void AddCoinEvent();

  private:
    /// Show the balance at once.
    void SetCoin() { set(coin_); }
    void SetDiamond() { set(diamond_); }
    /// Count up to a larger balance; a smaller one is shown at once.
    void ChangeCoin();
    void ChangeDiamond();

    struct Balance {
        int (*now)();
        engine::Ref<engine::Text> label;
        /// The tween that counts up.
        std::string key;
        int shown = 0;
    };

    void set(Balance& balance);
    void change(Balance& balance);

    std::string panel_;
    Balance coin_, diamond_;
};
