/*
 * Decides what the store offers, what is sold out, and carries out purchases. GetStoreAmout
 * fetches how often each row was bought into BuyAmoutList, which isSoldOut reads. BuyStore checks
 * the price, limit and balance before it asks the server, then takes over the new balances, the
 * count and the goods in that order, and tells its caller last. Each row has its own OneCall, so
 * purchases of different rows don't hold each other up.
 */
#include "economy/shop/store_part.h"

#include <algorithm>
#include <utility>

#include "account/account_link.h"
#include "account/timer_part.h"
#include "core/content/content_ids.h"
#include "core/hub/part_mgr.h"
#include "core/tools/loger.h"
#include "economy/owned/economy_link.h"
#include "economy/owned/prop_part.h"
#include "economy/owned/told_balances.h"
#include "economy/rewards/goods_ctrl.h"
#include "economy/shop/price.h"
#include "net/clients/props.h"
#include "net/rpc/ask_until.h"

namespace {

constexpr int TooDear = 72_text, Bought = 106_text, LimitReached = 199_text;

/// Takes over what was bought. Clothes are the business of the shop that sells them.
void takeOver(int row, const RewardList& granted) {
    const std::string type = itemType(row);
    // A gift shows its rewards in a dialog, so it gets no toast.
    if (type == "gift") return HotFixProject::Controller::showRewards(granted, row);
    if (type == "prop") PropPart::ins().ChangeProp(granted);
    if (type == "gamedoll") EconomyLink::instance().addLooks(granted);
    if (type == "prop" || type == "gamedoll") AccountLink::instance().toast(Bought);
}

}  // namespace

void StorePart::GetStoreAmout(Done finish) {
    askUntil(GClientProps::GetStoreExt, {}, {"GetStoreAmout", 1}, succeeded(NoHead::IsFailure),
             [finish](const std::shared_ptr<Props::GetStoreExtRsp>& reply) {
                 const auto& counts = reply->goods_purchased_amount();
                 // Replaces all counts, so rows missing from the reply count as not bought. The
                 // event follows, as its listeners read the new counts.
                 BuyAmoutList = {counts.begin(), counts.end()};
                 PartMgr::Event(PartEvent::CHANGE_STORELIMIT);
                 Loger::Debug("===========获取购买次数===========");
                 if (finish) finish(true);
             });
}

std::vector<int> StorePart::boostersOf(std::int64_t day) {
    // Each list gives one booster a day, by the remainder: day 4 gives 4 % 2 = 0, 4 % 3 = 1 and 1
    // again, so 102, 105 and 107. The whole choice repeats after six days. The day must not be
    // negative.
    static const std::vector<int> rotations[] = {{102, 103}, {104, 105, 108}, {106, 107, 109}};
    std::vector<int> boosters;
    for (const std::vector<int>& rotation : rotations)
        boosters.push_back(rotation[static_cast<std::size_t>(day) % rotation.size()]);
    return boosters;
}

std::vector<StorePart::Row> StorePart::GetStoreData() {
    const std::vector<int> today = boostersOf(TimerPart::getServerAllDay());
    const auto rows = DataManager::GetConfigs<Config::data_04_Store>();
    std::vector<Row> offered;
    // Two passes put today's boosters ahead of everything else; within each pass the table's order
    // stays.
    std::ranges::copy_if(rows, std::back_inserter(offered), [&](const Row& row) {
        return row->Type == "prop" && std::ranges::find(today, row->ID) != today.end();
    });
    std::ranges::copy_if(rows, std::back_inserter(offered), [](const Row& row) {
        return row->Type == "gift" || row->Type == "map" || row->Type == "gamedoll";
    });
    return offered;
}

bool StorePart::isSoldOut(const Config::data_04_Store& row) {
    // A doll is sold out once owned, whatever its limit says.
    if (row.Type == "gamedoll") return EconomyLink::instance().ownsDoll(row.ID);
    const auto bought = BuyAmoutList.find(row.ID);
    // A limit of 0 means no limit, and a row without a count has not been bought yet.
    return row.Limit > 0 && bought != BuyAmoutList.end() && bought->second >= row.Limit;
}

void StorePart::BuyStore(std::size_t price, const Row& itemdata, Done finish) {
    // Text 0 refuses without a toast, as for a price option that the row doesn't have.
    const auto refuse = [&](int text) {
        if (text) AccountLink::instance().toast(text);
        if (finish) finish(false);
    };
    const auto asked = Price::at(itemdata->Cost, price);
    if (!asked) return refuse(0);
    // Asked before the balance, so a player who lacks both hears of the limit, which more money
    // would not lift.
    if (isSoldOut(*itemdata)) return refuse(LimitReached);
    if (asked->balance() < asked->amount) return refuse(TooDear);
    // Without a turn for this row nothing is sent, and `finish` does not run.
    const OneCall::Turn turn = purchaseOf(itemdata->ID).begin();
    if (!turn) return;

    Props::StoreBuyReq request;
    request.set_store_id(itemdata->ID);
    request.set_pay_way(asked->currency);
    const auto answered = [itemdata, finish, turn](const std::shared_ptr<Props::StoreBuyRsp>& reply) {
        if (!succeeded(reply, NoHead::IsFailure)) {
            toastFailureAndReadAgain(reply);
            // When it is unknown whether the purchase went through, the counts are read again. The
            // callback keeps the turn alive until they have come.
            if (isUnknown(reply)) return GetStoreAmout([turn](bool) {});
            if (finish) finish(false);
            return;
        }
        ToldBalances::setMoney(reply->current_gold(), reply->current_diamond());
        // Counts the purchase here without asking for the counts again; rows without a limit need
        // no count.
        if (itemdata->Limit > 0) SetStoryAmout(itemdata->ID, 1);
        takeOver(itemdata->ID, reply->reward_list());
        if (finish) finish(true);
    };
    GClientProps::StoreBuy(std::move(request), answered);
}

OneCall& StorePart::purchaseOf(int row) {
    static std::map<int, OneCall> purchases;
    // Creates the row's entry on first use. The returned reference stays valid, since a map
    // doesn't move its entries when others are added.
    return purchases[row];
}

int StorePart::GetAds(int id) {
    static const std::map<int, int> films{{102, 1}, {103, 2}, {104, 3}, {105, 4}, {108, 5}};
    const auto film = films.find(id);
    // A row that is not listed yields 0, which callers take as no film.
    return film == films.end() ? 0 : film->second;
}
