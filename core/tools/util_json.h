#pragma once

#include <map>
#include <nlohmann/json.hpp>
#include <string>

struct Util_Json {
    /// A text as it is, everything else as it is written in JSON.
    static std::string toText(const nlohmann::json& value) {
        return value.is_string() ? value.get<std::string>() : value.dump();
    }
    /// An object with a text for each entry.
    static std::string toJson(const std::map<std::string, std::string>& map) { return nlohmann::json(map).dump(); }
};
