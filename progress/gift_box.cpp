/*
 * Looks at the first number of each reward, its item, and skips empty ones.
 */
#include "progress/gift_box.h"

#include "economy/owned/reward_list.h"

int boxAmong(const Config::Lists& rewards) {
    int box = -1;
    for (const auto& reward : rewards)
        if (!reward.empty() && itemType(reward.front()) == "gift") box = reward.front();
    return box;
}
