#include "economy/owned/told_balances.h"

#include <algorithm>
#include <limits>

#include "account/user_part.h"

namespace {

int money = 0, woolCoins = 0;

}  // namespace

int ToldBalances::kept(std::int64_t told) {
    return static_cast<int>(std::min<std::int64_t>(told, std::numeric_limits<int>::max()));
}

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
