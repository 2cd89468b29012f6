/*
 * Passes told balances on to UserPart and counts each telling, so that comparing two counts shows
 * whether a balance has been told in between.
 */
#include "economy/owned/told_balances.h"

#include "account/user_part.h"
#include "core/tools/kept.h"

namespace {

int money = 0, woolCoins = 0;

}  // namespace

void ToldBalances::setMoney(std::int64_t coins, std::int64_t diamonds) {
    ++money;
    UserPart::Coin(kept(coins));
    UserPart::Diamond(kept(diamonds));
}

void ToldBalances::setWool(double wool) {
    ++woolCoins;
    UserPart::XCoin(wool);
}

int ToldBalances::moneyTold() {
    return money + UserPart::SignIns;
}

int ToldBalances::woolTold() {
    return woolCoins + UserPart::SignIns;
}
