#pragma once

#include <memory>

#include "net/rpc/reply_head.h"

/// Reads the balances until the server tells them.
void readBalancesAgain();
/// The same for all that the player owns.
void readOwnedAgain();

/// After a purchase, an exchange or a gift that has failed. Nobody knows what became of one that was not answered: the
/// server may have done it all the same.
template <class Reply>
void readAgainUnlessRefused(const std::shared_ptr<Reply>& reply) {
    constexpr int Headless = -1;
    if (!reply || codeOf(*reply, NoHead::IsFailure) == Headless) readOwnedAgain();
}
