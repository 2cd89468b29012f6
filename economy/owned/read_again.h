#pragma once

#include <memory>

#include "net/rpc/reply_head.h"

/// Reads the balances until the server tells them.
void readBalancesAgain();
/// The same for all that the player owns.
void readOwnedAgain();

/// Nobody has answered a call, or only with a reply without a head: the server may have done it all the same.
template <class Reply>
bool isUnknown(const std::shared_ptr<Reply>& reply) {
    constexpr int Headless = -1;
    return !reply || codeOf(*reply, NoHead::IsFailure) == Headless;
}

/// After a purchase, an exchange or a gift that has failed.
template <class Reply>
void readAgainUnlessRefused(const std::shared_ptr<Reply>& reply) {
    if (isUnknown(reply)) readOwnedAgain();
}
