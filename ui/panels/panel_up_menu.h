#pragma once

#include <string>

#include "engine/elements/text.h"
#include "engine/scene/node.h"

/// The bar above lobby screens: coins and diamonds that count up when they grow, and ways back, to the store and to the
/// exchange. Its panel passes it the changes it hears of.
class BalanceBar {
  public:
    /// `panel` is the class of the panel that it closes.
    BalanceBar(engine::Node& root, bool canReturn, std::string panel);
    ~BalanceBar() { Clear(); }
    BalanceBar(const BalanceBar&) = delete;
    BalanceBar& operator=(const BalanceBar&) = delete;

    /// Show the balance at once.
    void SetCoin() { set(coin_); }
    void SetDiamond() { set(diamond_); }
    /// Count up to a larger balance; a smaller one is shown at once.
    void ChangeCoin();
    void ChangeDiamond();
    /// Both stop counting.
    void Clear();

    void ReturnEvent();
    void OpenStoreEvent();
    void AddCoinEvent();

  private:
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

/// Of a panel's own class.
template <class T>
class PanelUpMenu final : public BalanceBar {
  public:
    PanelUpMenu(engine::Node& root, bool canReturn) : BalanceBar(root, canReturn, T::ClassName) {}
};
