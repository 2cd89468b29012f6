#pragma once

#include <cstddef>
#include <utility>
#include <vector>

struct Util_Dict {
    /// Adds or replaces.
    template <class Map>
    static void Add(Map& dict, const typename Map::key_type& key, typename Map::mapped_type value) {
        dict.insert_or_assign(key, std::move(value));
    }
    /// Each key with the value at its place; what has no counterpart is left out.
    template <class Map>
    static void Add(Map& dict, const std::vector<typename Map::key_type>& keys,
                    const std::vector<typename Map::mapped_type>& values) {
        for (std::size_t i = 0; i < keys.size() && i < values.size(); ++i) Add(dict, keys[i], values[i]);
    }
    /// The type's default when the key is missing.
    template <class Map>
    static typename Map::mapped_type Get(const Map& dict, const typename Map::key_type& key) {
        const auto found = dict.find(key);
        return found == dict.end() ? typename Map::mapped_type{} : found->second;
    }
    /// Removes entries until no more than `count` are left.
    template <class Map>
    static void LimitCount(Map& dict, std::size_t count) {
        while (dict.size() > count) dict.erase(dict.begin());
    }
};
