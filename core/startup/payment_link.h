#pragma once

#include <functional>

/// Buying things for money, as start-up and the return from the background know it. The module that sells fills it
/// in; until then nothing can be bought.
struct PaymentLink {
    static PaymentLink& instance() {
        static PaymentLink link;
        return link;
    }

    /// Asks the phone what can be bought.
    std::function<void()> InitCoffer;
    /// The phone has answered.
    std::function<bool()> hasGoods = [] { return false; };
    /// The player was sent to a page of payment and has not come back yet.
    bool isPay = false;
};
