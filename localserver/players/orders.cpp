/*
 * Credits purchases and tells the buyers about them in two separate steps. takeOrder checks an
 * order, gives the goods, stores the order as not yet told and marks the player as expectant.
 * tellDeliveries later goes through the expectant players and sends the notices to those who are
 * connected. The order's row carries all that the notice needs, so the telling can wait until the
 * player is there.
 */
#include "localserver/players/orders.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "localserver/players/accounts.h"
#include "localserver/players/notices.h"
#include "localserver/players/rewards.h"
#include "protocol/economy/activity.pb.h"
#include "protocol/socket/sys_classify_activity_nty.pb.h"

namespace localserver {
namespace {

constexpr Offer all_offers[] = {{311, .99}, {312, 4.99}, {313, 9.99}, {314, 19.99}, {315, 49.99}, {316, 99.99}};
constexpr int first_purchase_present = 1027;
constexpr size_t shortest_number = 16, longest_number = 64;

const Offer* offerOf(int goods) {
    const Offer* offer = std::ranges::find(all_offers, goods, &Offer::goods);
    return offer == std::end(all_offers) ? nullptr : offer;
}

/// The notice of the present, as bytes; "" for all purchases but the first.
std::string giveFirstPresent(World& world, std::int64_t uid) {
    // The note makes the present come once per player, whichever goods he buys first.
    if (note(world, uid, "first purchase")) return "";
    setNote(world, uid, "first purchase", 1);
    Activity::GetFirstOrderRewardRsp present;
    present.mutable_rsp_head()->set_code(CommonRsp::Success);
    reward(world, uid, first_purchase_present, 1, *present.mutable_reward_items());
    return present.SerializeAsString();
}

// Goods must be one of the offers and have a row in the store's table, as neither lookup is
// checked here. The amount is the second number in the value of the row's first entry.
Common::DeliveryMsg deliveryOf(const World& world, std::int64_t uid, const std::string& number, int goods) {
    Common::DeliveryMsg delivery;
    delivery.set_order_id(number);
    delivery.set_uid(uid);
    delivery.set_amount(world.tables.row("04_Store", goods)->at("goods").at(0).at("value").at(1));
    delivery.set_price(offerOf(goods)->price);
    delivery.set_currency("USD");
    delivery.set_category(Common::Diamonds);
    return delivery;
}

void tellDelivery(World& world, std::int64_t uid, const Database::Row& order) {
    const std::string number = order.text(0);
    notify(world, uid, Proto::SysNotify::PayNty, 0, deliveryOf(world, uid, number, static_cast<int>(order.number(1))));
    Activity::GetFirstOrderRewardRsp present;
    // Orders without a present have empty bytes here and cause only the payment notice.
    if (const std::string bytes = order.text(2); !bytes.empty() && present.ParseFromString(bytes))
        notify(world, uid, Proto::SysNotify::ActivityNty, Proto::SysClassifyActivityNty::SncFirstOrderReward, present);
    // Takes the order out of the query in tellDeliveries, so that the next round does not tell it
    // again.
    world.database.run("UPDATE orders SET told = 1 WHERE number = ?", number);
}

}  // namespace

std::span<const Offer> offers() {
    return all_offers;
}

RetCode takeOrder(World& world, std::int64_t uid, const std::string& number, int goods) {
    if (!offerOf(goods) || number.size() < shortest_number || number.size() > longest_number)
        return CommonRsp::RequestReject;
    // A repeated number gives nothing more. It succeeds only for the same player and the same
    // goods; otherwise the number belongs to another purchase and is refused.
    const auto known = world.database.run("SELECT uid, goods FROM orders WHERE number = ?", number);
    if (!known.empty())
        return known[0].number(0) == uid && known[0].number(1) == goods ? CommonRsp::Success : CommonRsp::RequestReject;

    RewardList given;
    reward(world, uid, world.tables.row("04_Store", goods)->at("goods"), given);
    // The first present is given while the values are gathered, and its bytes are stored with this
    // order for the later notice.
    world.database.run("INSERT INTO orders (number, uid, goods, time, present) VALUES (?, ?, ?, ?, ?)", number, uid,
                       goods, world.seconds(), giveFirstPresent(world, uid));
    world.expectant.insert(uid);
    return CommonRsp::Success;
}

void tellDeliveries(World& world) {
    constexpr size_t most_at_once = 50;
    std::erase_if(world.expectant, [&](std::int64_t uid) {
        // He leaves the set but his orders stay untold, so nothing is lost; he has to be put into
        // the set again to hear of them.
        if (!world.connected(uid)) return true;
        const auto orders = world.database.run(
            "SELECT number, goods, present FROM orders WHERE uid = ? AND told = 0 ORDER BY time LIMIT ?", uid,
            most_at_once);
        for (const Database::Row& order : orders) tellDelivery(world, uid, order);
        // A full batch may mean that more are waiting, so the player stays for the next call: of
        // 70 orders 50 are told now and 20 then, after which he is removed.
        return orders.size() < most_at_once;
    });
}

}  // namespace localserver
