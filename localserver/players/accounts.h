#pragma once

#include <optional>

#include "localserver/base/world.h"

namespace localserver {

constexpr int boy = 1, girl = 2;
constexpr std::size_t longest_name = 48;  // of a player, in bytes

enum class Currency { coins, diamonds, wool };

/// The account of a device; the first time it is made.
std::int64_t accountOf(World& world, const std::string& device, const std::string& country);
bool accountExists(World& world, std::int64_t uid);

/// The token with which the player's game session opens. Only the newest one does.
std::string makeSessionToken(World& world, std::int64_t uid);
bool opensSession(World& world, std::int64_t uid, const std::string& token);

/// None for a user who does not exist.
std::optional<Common::UserBasicInfo> cardOf(World& world, std::int64_t uid);
std::optional<Common::UserInfo> userOf(World& world, std::int64_t uid);
/// The same as that player may see it: what somebody else owns is nobody's business.
std::optional<Common::UserInfo> userFor(World& world, std::int64_t viewer, std::int64_t uid);
Common::BalanceInfo balanceOf(World& world, std::int64_t uid);

/// False when there is not enough, and then nothing is taken.
bool take(World& world, std::int64_t uid, Currency currency, double amount);
void give(World& world, std::int64_t uid, Currency currency, double amount);

std::int64_t itemsOf(World& world, std::int64_t uid, std::int64_t item);
bool takeItems(World& world, std::int64_t uid, std::int64_t item, std::int64_t count);
void giveItems(World& world, std::int64_t uid, std::int64_t item, std::int64_t count);
/// What the player has of the items from `first` to `last`: item and count.
std::vector<std::pair<int, int>> itemsBetween(World& world, std::int64_t uid, int first, int last);

std::int64_t note(World& world, std::int64_t uid, const std::string& name, std::int64_t otherwise = 0);
void setNote(World& world, std::int64_t uid, const std::string& name, std::int64_t value);

}  // namespace localserver
