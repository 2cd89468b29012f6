/*
 * Hands out rewards and takes prices. The `reward` overloads for table columns and pairs feed each
 * entry to the one for a single item, which books currencies and experience on the account, stores
 * plain items and opens boxes. Boxes call `reward` again for their contents, so the nesting of
 * boxes in the tables must end somewhere. The caller's list grows along the way and is never
 * cleared here, so several rewards can share one.
 */
#include "localserver/players/rewards.h"

#include <nlohmann/json.hpp>

#include "localserver/players/accounts.h"
#include "localserver/players/seasons.h"

namespace localserver {
namespace {

Common::RewardType typeOf(const Tables::Json& item) {
    static const std::map<std::string, Common::RewardType> types = {
        {"prop", Common::KProps},
        {"propfragment", Common::KPropPieces},
        {"medal", Common::KMedal},
        {"avatarframe", Common::KAvatarFrame},
        {"gamedoll", Common::KGameDoll},
        {"mapfragment", Common::KMapFragement},
        {"avatarPart", Common::KAvatarPart},
        {"avatar", Common::KAvatar},
    };
    // A missing `Type` throws, but an unknown one merely falls back to `KRewardId`.
    const auto type = types.find(item.at("Type"));
    return type == types.end() ? Common::KRewardId : type->second;
}

// Fixed contents come first, then `Count` draws from the row of chances that has the box's own ID.
// Two boxes with a `Count` of 3 thus give the fixed part twice and make six draws. A draw of 0
// gives nothing.
void open(World& world, std::int64_t uid, const Tables::Json& box, RewardList& list) {
    reward(world, uid, box.at("reward"), list);
    const int draws = box.value("Count", 0);
    for (int i = 0; i < draws; ++i)
        if (const int item = drawItem(world, box.at("ID"))) reward(world, uid, item, 1, list);
}

/// The best place that a player ever had among all by experience.
void notePlace(World& world, std::int64_t uid, int experience) {
    if (experience == 0) return;
    // Equal experience goes to the lower uid. With two players above and one equal player of lower
    // uid, `better` is 3 and the place 4.
    const std::int64_t better =
        world.database.run("SELECT count(*) FROM accounts WHERE exp > ?1 OR (exp = ?1 AND uid < ?2)", experience, uid)
            .at(0)
            .number(0);
    // A highest_rank of 0 means no place yet. Otherwise only a smaller number is an improvement,
    // so a later fall leaves the best place alone.
    world.database.run(
        "UPDATE accounts SET highest_rank = ?2 WHERE uid = ?1 AND (highest_rank = 0 OR highest_rank > ?2)", uid,
        better + 1);
}

}  // namespace

Common::RewardItem describe(const World& world, std::int64_t item, int count) {
    const Tables::Json* row = world.tables.row("00_All", item);
    const bool currency = item <= Item::wool;
    Common::RewardItem entry;
    // Numbers up to `wool` double as reward types and are cast directly; only higher ones need
    // their table row.
    entry.set_type(currency ? static_cast<Common::RewardType>(item) : row ? typeOf(*row) : Common::KRewardId);
    entry.set_id(item);
    entry.set_count(count);
    return entry;
}

void reward(World& world, std::int64_t uid, std::int64_t item, int count, RewardList& list) {
    switch (item) {
        case Item::coins:
            give(world, uid, Currency::coins, count);
            break;
        case Item::experience:
            addExperience(world, uid, count);
            break;
        case Item::stars:
            world.database.run("UPDATE accounts SET stars = stars + ? WHERE uid = ?", count, uid);
            break;
        case Item::diamonds:
            give(world, uid, Currency::diamonds, count);
            break;
        case Item::wool:
            give(world, uid, Currency::wool, count);
            break;
        default:
            if (const Tables::Json* box = world.tables.row("06_Gift", item)) {
                for (int i = 0; i < count; ++i) open(world, uid, *box, list);
                // Leaves before the line below the switch, so that the list shows the contents and
                // not the box.
                return;
            }
            // Spin tickets have no case of their own and come through here like other items.
            giveItems(world, uid, item, count);
    }
    *list.Add() = describe(world, item, count);
}

void reward(World& world, std::int64_t uid, const Tables::Json& column, RewardList& list) {
    for (const Tables::Json& pair : column) reward(world, uid, pair.at("value").at(0), pair.at("value").at(1), list);
}

void reward(World& world, std::int64_t uid, const std::vector<std::vector<int>>& pairs, RewardList& list) {
    for (const std::vector<int>& pair : pairs) reward(world, uid, pair.at(0), pair.at(1), list);
}

int drawItem(World& world, std::int64_t row) {
    const Tables::Json* chances = world.tables.row("01_2_PropRate", row);
    if (!chances) return 0;
    const auto rates = chances->at("propsRate").get<std::vector<int>>();
    // Rates are weights and need not add up to 100: 1 and 3 draw the second item three times in
    // four. The index drawn also picks from `propsID`, so both columns must run in parallel.
    std::discrete_distribution<size_t> distribution(rates.begin(), rates.end());
    return chances->at("propsID").at(distribution(world.random));
}

int addExperience(World& world, std::int64_t uid, int amount) {
    const int before = cardOf(world, uid).value().level_info().exp();
    // With 30 before and an amount of -50, this is 0 and the function returns -30.
    const int after = std::max(before + amount, 0);
    // Must be stored before `notePlace` counts, or a player who lost experience would find his own
    // old row ahead of him.
    world.database.run("UPDATE accounts SET exp = ? WHERE uid = ?", after, uid);
    // The season keeps a maximum, so it gets the new total and not the amount added.
    bookSeason(world, uid, SeasonScore::experience, after);
    notePlace(world, uid, after);
    return after - before;
}

RetCode pay(World& world, std::int64_t uid, std::int64_t currency, std::int64_t price) {
    const auto amount = static_cast<double>(price);
    if (currency == Item::coins)
        return take(world, uid, Currency::coins, amount) ? CommonRsp::Success : CommonRsp::CommonErrorNotEnoughMoney;
    if (currency == Item::diamonds)
        return take(world, uid, Currency::diamonds, amount) ? CommonRsp::Success
                                                            : CommonRsp::CommonErrorNotEnoughDiamond;
    // Prices can be in coins or diamonds only; nothing is taken for another currency.
    return CommonRsp::RequestReject;
}

}  // namespace localserver
