#pragma once

#include <optional>

#include "core/content/config_row.h"

/// What something costs, by the currency's item: 1 coins, 5 diamonds.
struct Price {
    int currency = 0, amount = 0;

    /// One of the prices that a table offers; none when it offers fewer.
    static std::optional<Price> at(const Config::Lists& costs, std::size_t option);

    bool inCoins() const;
    bool inDiamonds() const;
    /// What the player has of the currency.
    int balance() const;
};
