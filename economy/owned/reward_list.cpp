/*
 * Looks up item types and granted amounts in the config tables; a missing constant grants 0.
 */
#include "economy/owned/reward_list.h"

#include "core/content/data_manager.h"
#include "core/content/number_cells.h"

std::string itemType(std::int64_t id) {
    const auto item = DataManager::GetConfig<Config::data_00_All>(static_cast<int>(id));
    return item ? item->Type : "";
}

int countGranted(int define) {
    const auto row = DataManager::GetConfig<Config::data_00_define>(define);
    // Indexes 0 and 1 pick the 50 from "6_50".
    return row ? Config::numberIn(DataManager::arrylist(row->Value), 0, 1) : 0;
}
