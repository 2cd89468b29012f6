#pragma once

#include <map>

#include "economy/owned/reward_list.h"

/// What the server has granted to the player outside a match. It is his already; the client takes it over part by part
/// while the reward window shows it. Each part is taken once, and what nobody has taken when the box goes is taken
/// then: a box that is never shown still counts.
class RewardBox {
  public:
    /// Of the box in table 06_Gift that the rewards came in; -1 for none.
    int ID = -1;
    /// Items that the tables don't name are known by their type from the beginning.
    RewardList datalist;
    /// The balances with everything in it, where the server has told them.
    int GoldNumber = -1, DiaNumber = -1;

    explicit RewardBox(RewardList granted, int id = -1);
    ~RewardBox();
    RewardBox(const RewardBox&) = delete;
    RewardBox& operator=(const RewardBox&) = delete;

    /// What it brings is read from the server by others: it only shows it.
    void leaveToOthers() { read_ = {-1, -1, -1, -1, -1}; }

    /// A thing that is shown on a card, as money is not.
    static bool isItem(const Common::RewardItem& item);

    /// Each returns how much there is to show, the first time that it is asked; 0 from then on.
    int takeSpins();
    int takeCoins();
    int takeDiamonds();
    int takeWool();
    /// All that is left, and the balances that the server has told.
    void takeRest();

  private:
    /// What the client has read from the server so far. What it reads later holds the rewards already.
    struct Read {
        int money, wool, spins, props, pieces;
        static Read now();
    };
    int takeCurrency(int id);
    bool knowsMoney() const { return Read::now().money != read_.money; }
    bool knowsWool() const { return Read::now().wool != read_.wool; }

    Read read_ = Read::now();
    /// Left to take, by the currency's item.
    std::map<int, std::int64_t> money_;
    bool rest_ = true;
};
