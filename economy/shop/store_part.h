#pragma once

#include <functional>
#include <map>
#include <vector>

#include "core/content/data_manager.h"
#include "net/rpc/one_call.h"

/// What the store offers today, and buying it for coins and diamonds.
class StorePart {
  public:
    using Row = DataManager::Row<Config::data_04_Store>;
    using Done = std::function<void(bool)>;

    /// How often the player has bought a row today; only rows with a limit count.
    static inline std::map<int, int> BuyAmoutList;

    /// Asks until the server has told the counts.
    static void GetStoreAmout(Done finish = {});
    /// The boosters of the day, and then boxes, maps and heads.
    static std::vector<Row> GetStoreData();
    /// The day's boosters, by days of the server.
    static std::vector<int> boostersOf(std::int64_t day);
    static bool isSoldOut(const Config::data_04_Store& row);
    /// Buys a row for one of its prices. The player hears what came of it; `finish` is not called when nobody knows.
    static void BuyStore(std::size_t price, const Row& itemdata, Done finish = {});
    /// A row is not bought a second time before it is known what the first one has brought.
    static OneCall& purchaseOf(int row);
    static void SetStoryAmout(int id, int amout) { BuyAmoutList[id] += amout; }
    /// The film that a row can be had for, by its row in 16_AdsReward; 0 for none.
    static int GetAds(int id);
};
