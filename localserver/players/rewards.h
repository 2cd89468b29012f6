#pragma once

#include "localserver/base/world.h"

namespace localserver {

using RewardList = google::protobuf::RepeatedPtrField<Common::RewardItem>;

/// Numbers of the item table.
enum Item { coins = 1, experience = 2, stars = 3, spin_tickets = 4, diamonds = 5, wool = 6 };

/// How players are told of an item that they get or could get.
Common::RewardItem describe(const World& world, std::int64_t item, int count);

/// Gives items of the item table, whatever they are, and adds to the list what the player really got: boxes are opened.
void reward(World& world, std::int64_t uid, std::int64_t item, int count, RewardList& list);
/// A column of rewards in a table: [{"value": [item, count]}, ...].
void reward(World& world, std::int64_t uid, const Tables::Json& column, RewardList& list);
/// Pairs of item and count from the table of single values.
void reward(World& world, std::int64_t uid, const std::vector<std::vector<int>>& pairs, RewardList& list);

/// One item drawn by chance from a row of the table of chances; 0 when there is no such row.
int drawItem(World& world, std::int64_t row);

/// Adds experience, never below none, and remembers the season's highest. Returns what was added.
int addExperience(World& world, std::int64_t uid, int amount);

/// Pays a price of the tables: an item (coins or diamonds) and an amount. The code tells what was missing.
RetCode pay(World& world, std::int64_t uid, std::int64_t currency, std::int64_t amount);

}  // namespace localserver
