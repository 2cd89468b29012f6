#include "economy/owned/reward_list.h"

#include "core/content/data_manager.h"

std::string itemType(std::int64_t id) {
    const auto item = DataManager::GetConfig<Config::data_00_All>(static_cast<int>(id));
    return item ? item->Type : "";
}

int countGranted(int define) {
    const auto row = DataManager::GetConfig<Config::data_00_define>(define);
    const Config::Numbers grant = row ? DataManager::arrylist(row->Value).front() : Config::Numbers();
    return grant.size() > 1 ? grant[1] : 0;
}
