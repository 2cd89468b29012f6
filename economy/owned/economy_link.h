#pragma once

#include <cstdint>
#include <functional>

#include "economy/owned/reward_list.h"

/// What the economy asks of those that come after it, who fill this in. Until then nothing happens.
struct EconomyLink {
    static EconomyLink& instance() {
        static EconomyLink link;
        return link;
    }

    /// Spin tickets for the wheel of the day.
    std::function<void(int count)> addSpins = [](int) {};
    /// Asks the server how often the wheel can be turned for nothing.
    std::function<void()> readSpins = [] {};
    /// How often the server has told it.
    std::function<int()> spinsTold = [] { return 0; };
    /// Takes over the clothes, dolls, frames and medals of a list that may hold other things too.
    std::function<void(const RewardList& granted)> addLooks = [](const RewardList&) {};
    /// Asks the server for all of them again.
    std::function<void()> readLooks = [] {};
    std::function<bool(int doll)> ownsDoll = [](int) { return false; };

    /// The tutorial lies over the screen: the player must not leave it by a key.
    std::function<bool()> isGuided = [] { return false; };

    /// Whom the player chats with; 0 while he chats with nobody.
    std::function<std::int64_t()> chatPartner = [] { return std::int64_t{0}; };
    /// Files in that chat that he has given a piece away.
    std::function<void(std::int64_t partner, int piece)> fileGift = [](std::int64_t, int) {};
};
