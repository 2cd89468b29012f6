#include "economy/owned/reward_list.h"

#include "core/content/data_manager.h"

std::string itemType(std::int64_t id) {
    const auto item = DataManager::GetConfig<Config::data_00_All>(static_cast<int>(id));
    return item ? item->Type : "";
}
