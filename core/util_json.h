#pragma once

#include <map>
#include <nlohmann/json.hpp>
#include <string>

struct Util_Json {
    /// An object with a text for each entry.
    static std::string toJson(const std::map<std::string, std::string>& map) { return nlohmann::json(map).dump(); }
};
