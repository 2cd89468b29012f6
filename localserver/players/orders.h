#pragma once

#include <span>

#include "localserver/base/world.h"

namespace localserver {

/// Something that is sold for money: a row of the store's table, and its price in dollars.
struct Offer {
    int goods;
    double price;
};
std::span<const Offer> offers();

/// Gives the player what he has paid for, and with his first purchase a present. The same order may come again, when
/// its answer was lost: it is credited once.
RetCode takeOrder(World& world, std::int64_t uid, const std::string& number, int goods);

/// Tells players who came or bought something of all deliveries that they have not heard of.
void tellDeliveries(World& world);

}  // namespace localserver
