/*
 * Turns one grant of the server into changes of the client's own balances, each made once. The
 * constructor settles the item ids and sums the currencies; the take functions then empty these
 * sums one at a time, and the destructor leaves the remainder to takeRest. Before an amount is
 * added, the counters remembered in read_ are compared with those of now: a difference means that
 * the server has been read since, and its figures already hold the grant.
 */
#include "economy/rewards/reward_box.h"

#include <algorithm>
#include <array>
#include <string_view>
#include <utility>

#include "account/user_part.h"
#include "core/content/content_ids.h"
#include "core/tools/guard.h"
#include "core/tools/kept.h"
#include "economy/owned/economy_link.h"
#include "economy/owned/package_part.h"
#include "economy/owned/prop_part.h"
#include "economy/owned/told_balances.h"

namespace {

constexpr int Coins = 1_item, SpinTickets = 4_item, Diamonds = 5_item, Wool = 6_item;

constexpr std::array<std::string_view, 10> itemTypes{"prop",       "propfragment", "mapfragment", "avatar",
                                                     "avatarPart", "avatarframe",  "gamedoll",    "medal",
                                                     "skill",      "system"};

}  // namespace

RewardBox::Read RewardBox::Read::now() {
    return {ToldBalances::moneyTold(), ToldBalances::woolTold(), EconomyLink::instance().spinsTold(),
            PropPart::ins().loads(), PackagePart::ins().loads()};
}

RewardBox::RewardBox(RewardList granted, int id) : ID(id), datalist(std::move(granted)) {
    for (Common::RewardItem& item : datalist) {
        // An id without a type is replaced by the item's type number. This must come first, since
        // the sums and isItem go by id.
        if (itemType(item.id()).empty()) item.set_id(item.type());
        if (itemType(item.id()) == "currency") money_[static_cast<int>(item.id())] += item.count();
    }
}

RewardBox::~RewardBox() {
    guarded("reward box", std::to_string(ID), [this] { takeRest(); });
}

bool RewardBox::isItem(const Common::RewardItem& item) {
    return item.id() == SpinTickets || std::ranges::find(itemTypes, itemType(item.id())) != itemTypes.end();
}

int RewardBox::takeCurrency(int id) {
    // The sum is zeroed as it is read, so a second call gets 0; a negative sum also comes out as
    // 0.
    return std::max(kept(std::exchange(money_[id], 0)), 0);
}

int RewardBox::takeSpins() {
    const int count = takeCurrency(SpinTickets);
    if (count > 0 && Read::now().spins == read_.spins) EconomyLink::instance().addSpins(count);
    return count;
}

int RewardBox::takeCoins() {
    const int count = takeCurrency(Coins);
    if (count > 0 && !knowsMoney()) UserPart::Coin(keptSum(UserPart::Coin(), count));
    return count;
}

int RewardBox::takeDiamonds() {
    const int count = takeCurrency(Diamonds);
    if (count > 0 && !knowsMoney()) UserPart::Diamond(keptSum(UserPart::Diamond(), count));
    return count;
}

int RewardBox::takeWool() {
    const int count = takeCurrency(Wool);
    if (count > 0 && !knowsWool()) UserPart::XCoin(UserPart::XCoin() + count);
    return count;
}

void RewardBox::takeRest() {
    if (!std::exchange(rest_, false)) return;
    takeSpins();
    takeCoins();
    takeDiamonds();
    takeWool();
    // These are whole balances, not additions, so they are set after the sums. With 100 coins, 50
    // granted and GoldNumber 150, takeCoins makes 150 and this sets 150 again.
    if (!knowsMoney()) {
        if (GoldNumber > 0) UserPart::Coin(GoldNumber);
        if (DiaNumber > 0) UserPart::Diamond(DiaNumber);
    }
    const Read now = Read::now();
    if (now.props == read_.props) PropPart::ins().ChangeProp(datalist);
    if (now.pieces == read_.pieces) PackagePart::ins().ChangeRewardFrogment(datalist);
    EconomyLink::instance().addLooks(datalist);
}
