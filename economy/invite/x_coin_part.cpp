/*
 * Keeps the player's invitation details, his wool balance and his requests for money in step with
 * the server. The details live in one reply object that load replaces and that binding and
 * collecting then alter in place, so that screens need no new reading after a success. Questions
 * that only read are mostly repeated until answered, while those that change something are sent
 * once per call. Binding and collecting each hold a OneCall turn, which keeps a second call out
 * while the first is open.
 */
#include "economy/invite/x_coin_part.h"

#include <fmt/format.h>

#include <utility>

#include "account/timer_part.h"
#include "account/user_part.h"
#include "core/content/content_ids.h"
#include "core/tools/loger.h"
#include "core/tools/message_dump.h"
#include "economy/owned/read_again.h"
#include "economy/owned/reward_list.h"
#include "economy/owned/told_balances.h"
#include "economy/sdk/invitation_link.h"
#include "net/clients/user_coin.h"
#include "net/clients/userinfo.h"
#include "net/rpc/ask_until.h"
#include "net/rpc/reply_head.h"

using nyFramework::ny_update;

namespace {

constexpr float RetrySeconds = 2;
// Five minutes. Details told at server second 1000 still count as fresh at 1200 and are read again
// at 1400.
constexpr std::int64_t FreshSeconds = 300;
/// What the player gets for naming his inviter.
constexpr int BindingBonus = 12004_define;

template <class Reply>
void report(const XCoinPart::Answer<Reply>& finish, const std::shared_ptr<Reply>& reply) {
    // Callers may leave the callback out, and calling an empty std::function would throw.
    if (finish) finish(reply);
}

}  // namespace

XCoinPart& XCoinPart::ins() {
    static XCoinPart part;
    return part;
}

// --- invitations -----------------------------------------------------------------------------------------------------

void XCoinPart::Init(Done finish) {
    // The callback gets only true, since load goes on asking until there is an answer.
    load([finish] {
        if (finish) finish(true);
    });
}

void XCoinPart::Update(std::function<void()> finish) {
    // A lastTime of 0 means that nothing has been read yet, which counts as outdated whatever the
    // clock says.
    if (lastTime == 0 || TimerPart::CheckTime(lastTime, FreshSeconds)) load(std::move(finish));
}

void XCoinPart::load(std::function<void()> finish) {
    askUntil(GClientUserinfo::GetUserInvtDetail, {}, {timers_, RetrySeconds}, IsAnswer,
             [this, finish](const std::shared_ptr<Userinfo::GetUserInvtDetailRsp>& reply) {
                 // Both members are set before the callback, so whoever is told can read the new
                 // details through the getters.
                 data = reply;
                 lastTime = TimerPart::SERVICE_TIME_SECOND();
                 if (finish) finish();
             });
}

void XCoinPart::BindUserCode(const std::string& code, Answer<Userinfo::BindUserInvtCodeRsp> finish) {
    // A turn is taken only for a code that can be bound: not empty, and with no inviter known. A
    // null turn covers all three refusals, the third being a call still under way.
    const OneCall::Turn turn = code.empty() || !BindCode().empty() ? nullptr : binding_.begin();
    if (!turn) return;
    Userinfo::BindUserInvtCodeReq request;
    request.set_invt_code(code);
    // The lambda holds the turn, so binding_ stays taken for as long as the answer is awaited.
    const auto answered = [this, code, finish, turn](const std::shared_ptr<Userinfo::BindUserInvtCodeRsp>& reply) {
        // The details may not be loaded yet, and then there is nothing to write the code into.
        if (succeeded(reply, NoHead::IsFailure) && data) {
            data->set_bind_invt_code(code);
            // The bonus is added here from the content table: with a balance of 100 and a bonus of
            // 50 the player has 150.
            UserPart::XCoin(UserPart::XCoin() + countGranted(BindingBonus));
        }
        report(finish, reply);
    };
    GClientUserinfo::BindUserInvtCode(std::move(request), answered);
}

void XCoinPart::CheckAutoBand(Done finish) {
    const std::string inviter = SDK::Firebase::InviteCode();
    const auto done = [finish] {
        if (finish) finish(true);
    };
    if (inviter.empty() || !BindCode().empty()) return done();
    BindUserCode(inviter, [this, finish, done](const std::shared_ptr<Userinfo::BindUserInvtCodeRsp>& reply) {
        // Any answer ends the attempt, a refusal too. Only silence leads to another round.
        if (!unanswered(reply)) return done();
        // The two may be bound all the same, with what that brings.
        readBalancesAgain();
        // The details are loaded before the next attempt. If the silent call did bind the two,
        // BindCode is then no longer empty and the next round ends without binding again.
        ny_update::doLater(
            timers_, [this, finish] { load([this, finish] { CheckAutoBand(finish); }); }, RetrySeconds);
    });
}

// --- wool ------------------------------------------------------------------------------------------------------------

void XCoinPart::UpdateCoin() {
    UserCoin::BalanceReq request;
    request.set_uid(UserPart::Uid);
    GClientUserCoin::GetBalanceOuter(std::move(request), [](const std::shared_ptr<UserCoin::BalanceResp>& reply) {
        // Silence leaves the balance as it was, and the question is not repeated.
        if (!reply) return;
        Loger::Debug("=========== 余额：" + fmt::to_string(reply->current_wool()));
        ToldBalances::setWool(reply->current_wool());
    });
}

void XCoinPart::GetXCoin(Answer<UserCoin::ReceiveInvtRewardResp> finish) {
    // With nothing to collect the callback still runs, at once and with no reply.
    if (WaitReceiveWool() <= 0) return report<UserCoin::ReceiveInvtRewardResp>(finish, nullptr);
    const OneCall::Turn turn = collecting_.begin();
    if (!turn) return;
    const auto answered = [this, finish, turn](const std::shared_ptr<UserCoin::ReceiveInvtRewardResp>& reply) {
        if (succeeded(reply, NoHead::IsFailure)) {
            Loger::Debug(AUtils::PrintInfo(reply->balance()));
            // The balance is the server's own number, not a sum made here, so it also takes in
            // changes that this client had not heard of.
            ToldBalances::setWool(reply->balance().current_wool());
            // Stops a second collection of the same wool. The details exist here, because the
            // amount above 0 checked at the start can only come from them.
            data->set_wait_receive_wool(0);
        }
        report(finish, reply);
    };
    GClientUserCoin::ReceiveInvtReward({}, answered);
}

void XCoinPart::ExchangeMoney(int coin, const std::string& url, Answer<UserCoin::ApplyWoolExchangeMoneyResp> finish) {
    // Nothing is sent and the callback does not run, so a caller that waits for it must compare
    // the balance first, as ConversionMenu does.
    if (UserPart::XCoin() < coin) return;
    UserCoin::ApplyWoolExchangeMoneyReq request;
    request.set_exchange_wool(coin);
    request.set_paypal_email(url);
    const auto answered = [finish](const std::shared_ptr<UserCoin::ApplyWoolExchangeMoneyResp>& reply) {
        if (succeeded(reply, NoHead::IsFailure)) ToldBalances::setWool(reply->balance().current_wool());
        report(finish, reply);
    };
    GClientUserCoin::ApplyWoolExchangeMoney(std::move(request), answered);
}

// --- requests for money ----------------------------------------------------------------------------------------------

namespace {

// Builds the question for one page of at most ten orders in any state. A last id of 0 asks for the
// first page; otherwise the page goes on after that order.
UserCoin::WoolExchangeMoneyOrderListReq ordersAfter(std::int64_t last) {
    constexpr int AnyState = -1, PageLength = 10;
    UserCoin::WoolExchangeMoneyOrderListReq request;
    request.set_review_status(AnyState);
    request.set_last_order_id(last);
    request.set_take(PageLength);
    return request;
}

}  // namespace

/// Keeps all orders of the page and returns those that are new.
std::vector<XCoinPart::Order> XCoinPart::takeIn(const UserCoin::WoolExchangeMoneyOrderListResp& page) {
    std::vector<Order> added;
    for (const Order& order : page.list()) {
        // An order that is already known gets its new state but is not returned and does not move
        // the cursor. With 20 and 19 known, a page of 19, 18, 17 renews 19, returns 18 and 17 and
        // leaves history_last_id at 17.
        if (!exchange_histroys.insert_or_assign(order.id(), order).second) continue;
        history_last_id = order.id();
        added.push_back(order);
    }
    return added;
}

void XCoinPart::UpdateHistory(Page finish) {
    history_last_id = 0;
    const auto answered = [this, finish](const auto& reply) {
        // A refusal ends the repetition as well, and the callback then gets null. Unlike the
        // callbacks above, this one must be set.
        if (!succeeded(reply, NoHead::IsFailure)) return finish(nullptr);
        // Emptied only now, so a refusal leaves the known orders alone. It must happen before
        // takeIn, or orders known from earlier would not count as new.
        exchange_histroys.clear();
        const std::vector<Order> orders = takeIn(*reply);
        finish(&orders);
    };
    askUntil(GClientUserCoin::WoolExchangeMoneyOrderList, ordersAfter(0), {timers_, RetrySeconds}, IsAnswer, answered);
}

void XCoinPart::NextHistory(Page finish) {
    // Without known orders there is nothing to continue from, so the first page is read.
    if (exchange_histroys.empty()) return UpdateHistory(std::move(finish));
    // Asked once, without repetition. An empty list tells the caller that the page held nothing
    // new, null that the call failed.
    GClientUserCoin::WoolExchangeMoneyOrderList(ordersAfter(history_last_id), [this, finish](const auto& reply) {
        if (!succeeded(reply, NoHead::IsFailure)) return finish(nullptr);
        const std::vector<Order> orders = takeIn(*reply);
        finish(&orders);
    });
}
