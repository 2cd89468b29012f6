/*
 * Shows players their coins, diamonds and wool, and lets them change diamonds into coins, collect
 * wool from invitations and order payouts for wool. A handler that changes a balance first takes
 * or clears what is spent, then gives or records what is due, and last has tell() read the new
 * balance into the reply. Payout orders are kept as rows of one table, which one handler writes
 * and another lists from the newest down.
 */
#include "localserver/players/accounts.h"
#include "localserver/players/overdue.h"
#include "localserver/players/rewards.h"
#include "localserver/services/services.h"
#include "protocol/economy/user_coin.pb.h"

namespace localserver {
namespace {

constexpr size_t longest_address = 254;
// The upper bound for what a client may ask of the order list at once.
constexpr int longest_page = 50;

// A template because unrelated messages carry the same three fields. It reads the balance itself,
// so it must be called after the change it should show.
template <class Message>
void tell(World& world, std::int64_t uid, Message& message) {
    const Common::BalanceInfo balance = balanceOf(world, uid);
    message.set_current_gold(static_cast<std::uint32_t>(balance.user_coin()));
    message.set_current_diamond(static_cast<std::uint32_t>(balance.user_diamond()));
    message.set_current_wool(balance.user_wool());
}

RetCode exchange(World& world, std::int64_t uid, const UserCoin::ExchangeReq& request, UserCoin::ExchangeResp& reply) {
    // Only diamonds can be exchanged, and a zero or negative amount must never reach take().
    if (request.category() != Common::Diamonds || request.amount() < 1) return CommonRsp::RequestReject;
    if (!take(world, uid, Currency::diamonds, request.amount())) return CommonRsp::CommonErrorDiamondNotEnough;
    const int coins_for_diamond = world.tables.define(10004).at(0).at(0);
    // Multiplied as a double, so that a large amount cannot overflow an int: at a rate of 100, 5
    // diamonds give 500 coins.
    give(world, uid, Currency::coins, static_cast<double>(request.amount()) * coins_for_diamond);
    tell(world, uid, *reply.mutable_balance());
    return CommonRsp::Success;
}

RetCode receiveInvtReward(World& world, std::int64_t uid, const UserCoin::ReceiveInvtRewardReq&,
                          UserCoin::ReceiveInvtRewardResp& reply) {
    const std::int64_t waiting = note(world, uid, "invitation wool");
    if (waiting <= 0) return CommonRsp::CommonErrorNoNumberOfReceived;
    // Cleared before the wool is given, so a repeated request finds 0 and is refused above.
    setNote(world, uid, "invitation wool", 0);
    give(world, uid, Currency::wool, static_cast<double>(waiting));
    tell(world, uid, *reply.mutable_balance());
    return CommonRsp::Success;
}

/// What an offer of the table pays for this much wool; 0 when there is no such offer.
int payOutOf(const World& world, std::int64_t wool) {
    // Only an exact amount matches: with offers of 100 for 1 and 500 for 6, 500 gives 6 and 300
    // gives 0. The caller refuses on 0.
    for (const std::vector<int>& offer : world.tables.define(12009))
        if (offer.at(0) == wool) return offer.at(1);
    return 0;
}

/// Addresses that end so belong to nobody, on all the internet.
bool leadsNowhere(const std::string& address) {
    // The ending is compared exactly, in lower case. It does not stop the order, it only decides
    // its outcome.
    return address.ends_with(".invalid");
}

/// Nobody pays anything out here: the order only ends as if somebody had, or had tried to.
RetCode applyWoolExchangeMoney(World& world, std::int64_t uid, const UserCoin::ApplyWoolExchangeMoneyReq& request,
                               UserCoin::ApplyWoolExchangeMoneyResp& reply) {
    const std::string& address = request.paypal_email();
    const int dollars = payOutOf(world, request.exchange_wool());
    // Everything that can refuse the order for its form stands before take(), so a rejected
    // request costs no wool.
    if (dollars == 0 || address.size() > longest_address || address.find('@') == std::string::npos)
        return CommonRsp::RequestReject;
    if (!take(world, uid, Currency::wool, static_cast<double>(request.exchange_wool())))
        return CommonRsp::CommonErrorAmountIsNotEnough;
    // The outcome is fixed now, but the insert leaves settled to its default, and the order list
    // shows 0 in place of the outcome for as long as settled is 0.
    world.database.run("INSERT INTO payouts (uid, wool, dollars, time, outcome) VALUES (?, ?, ?, ?, ?)", uid,
                       request.exchange_wool(), dollars, world.seconds(),
                       leadsNowhere(address) ? Payout::failed : Payout::issued);
    tell(world, uid, *reply.mutable_balance());
    return CommonRsp::Success;
}

RetCode woolExchangeMoneyOrderList(World& world, std::int64_t uid,
                                   const UserCoin::WoolExchangeMoneyOrderListReq& request,
                                   UserCoin::WoolExchangeMoneyOrderListResp& reply) {
    // The client passes the last id it has and gets older ones. With orders 9, 8 and 7 and a page
    // of 2, the first call gives 9 and 8, and a call with 8 gives 7. Zero or less starts at the
    // newest.
    const std::int64_t before = request.last_order_id() > 0 ? request.last_order_id() : INT64_MAX;
    // A negative page size becomes 0 rows and a larger one is cut to the limit, without an error.
    for (const Database::Row& row :
         world.database.run("SELECT id, wool, dollars, time, CASE settled WHEN 0 THEN 0 ELSE outcome END FROM payouts "
                            "WHERE uid = ? AND id < ? ORDER BY id DESC LIMIT ?",
                            uid, before, std::clamp(request.take(), 0, longest_page))) {
        UserCoin::ExchangeCashOrder& order = *reply.add_list();
        order.set_id(row.number(0));
        // The exchange amount is the wool that was spent; the amount below is the dollars.
        order.set_exchange_amount(row.number(1));
        order.set_amount(row.number(2));
        order.set_created_unix(row.number(3));
        order.set_review_status(static_cast<std::int32_t>(row.number(4)));
    }
    return CommonRsp::Success;
}

RetCode getBalance(World& world, std::int64_t uid, const UserCoin::BalanceReq&, UserCoin::BalanceResp& reply) {
    // This reply has the three fields itself, not in a balance of its own as the others do.
    tell(world, uid, reply);
    return CommonRsp::Success;
}

}  // namespace

void addBalances(Rpcs& rpcs) {
    rpcs.service("user_coin.UserBalanceOuterService")
        .add("Exchange", exchange)
        .add("ReceiveInvtReward", receiveInvtReward)
        .add("ApplyWoolExchangeMoney", applyWoolExchangeMoney)
        .add("WoolExchangeMoneyOrderList", woolExchangeMoneyOrderList)
        .add("GetBalanceOuter", getBalance);
}

}  // namespace localserver
