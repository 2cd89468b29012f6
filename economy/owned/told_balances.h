#pragma once

#include <cstdint>

/// Balances as the server tells them after a purchase or an exchange. All that it has granted by then is in them: what
/// the reward window has yet to show doesn't add to them once more.
struct ToldBalances {
    static void setMoney(std::int64_t coins, std::int64_t diamonds);
    static void setWool(double wool);

    /// How often they have been told; every sign-in tells all of them.
    static int moneyTold();
    static int woolTold();
};
