#pragma once

#include <functional>
#include <vector>

#include "economy/owned/reward_list.h"

/// The dolls whose heads the player may show on his card: those that belong to everybody, and those that he has won or
/// bought.
class AvatarPart {
  public:
    using Done = std::function<void(bool)>;

    static AvatarPart& ins();

    /// Only the dolls of everybody.
    void InitAvatar();
    void AddGameDoll(int id);
    /// Asks until the server has told which others he owns.
    void GetAvatarInfo(Done finish = {});
    /// Shows this doll on the player's card.
    void SetGameDoll(int id, Done func);
    /// Takes the new dolls of a reward.
    void AddAvatar(const RewardList& rewards);

    /// In the order in which they came.
    std::vector<int> avatarlist;
};
