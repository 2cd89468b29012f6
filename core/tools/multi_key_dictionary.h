#pragma once

#include <map>

/// Values under two keys. Asking for a first key that is new makes its map.
template <class K1, class K2, class V>
struct MultiKeyDictionary : std::map<K1, std::map<K2, V>> {
    bool ContainsKey(const K1& first, const K2& second) const {
        const auto found = this->find(first);
        return found != this->end() && found->second.contains(second);
    }
};
