#pragma once

#include <algorithm>
#include <map>
#include <string>
#include <vector>

#include "core/content/config_rows.h"

/// What sits where on a figure. A piece may take several places, and gives up all of them together.
class WornParts {
  public:
    /// Whatever sat in one of its places goes.
    void put(const Config::data_07_1_AvatarParts& part) {
        for (const std::string& type : part.Type) {
            remove(at(type));
            places_[type] = part.ID;
        }
    }
    void remove(int part) {
        std::erase_if(places_, [part](const auto& place) { return place.second == part; });
    }
    void clear() { places_.clear(); }
    bool empty() const { return places_.empty(); }

    /// 0 for an empty place.
    int at(const std::string& type) const {
        const auto place = places_.find(type);
        return place == places_.end() ? 0 : place->second;
    }
    bool has(int part) const {
        return std::ranges::any_of(places_, [part](const auto& place) { return place.second == part; });
    }
    /// Each once, in the order of the places' names.
    std::vector<int> all() const {
        std::vector<int> parts;
        for (const auto& [type, part] : places_)
            if (std::ranges::find(parts, part) == parts.end()) parts.push_back(part);
        return parts;
    }

  private:
    std::map<std::string, int> places_;
};
