/*
 * Reads a price from a table's cost list, where {5, 30} means 30 diamonds, and finds the balance
 * that it is paid from.
 */
#include "economy/shop/price.h"

#include "account/user_part.h"
#include "core/content/content_ids.h"

std::optional<Price> Price::at(const Config::Lists& costs, std::size_t option) {
    if (option >= costs.size() || costs[option].size() < 2) return std::nullopt;
    return Price{costs[option][0], costs[option][1]};
}

bool Price::inCoins() const {
    return currency == 1_item;
}

bool Price::inDiamonds() const {
    return currency == 5_item;
}

// Any currency other than diamonds yields the coins, so check inCoins() first where others can
// occur.
int Price::balance() const {
    return inDiamonds() ? UserPart::Diamond() : UserPart::Coin();
}
