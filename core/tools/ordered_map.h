#pragma once

#include <cstddef>
#include <list>
#include <optional>
#include <unordered_map>
#include <utility>

/// A hash map that remembers the order in which its keys came. Values stay where they are until removed.
template <class Key, class Value>
class OrderedMap {
  public:
    using Entries = std::list<std::pair<const Key, Value>>;

    Value* find(const Key& key) {
        const auto place = places_.find(key);
        return place == places_.end() ? nullptr : &place->second->second;
    }
    /// A new key enters at the end.
    Value& operator[](const Key& key) {
        if (Value* value = find(key)) return *value;
        entries_.emplace_back(std::piecewise_construct, std::forward_as_tuple(key), std::forward_as_tuple());
        places_.emplace(key, std::prev(entries_.end()));
        return entries_.back().second;
    }
    /// Removes the key and hands its value out, so that the caller decides when it dies.
    std::optional<Value> take(const Key& key) {
        const auto place = places_.find(key);
        if (place == places_.end()) return std::nullopt;
        std::optional<Value> value(std::move(place->second->second));
        entries_.erase(place->second);
        places_.erase(place);
        return value;
    }
    void moveToEnd(const Key& key) {
        const auto place = places_.find(key);
        if (place != places_.end()) entries_.splice(entries_.end(), entries_, place->second);
    }

    std::size_t size() const { return entries_.size(); }
    auto begin() { return entries_.begin(); }
    auto end() { return entries_.end(); }
    auto begin() const { return entries_.begin(); }
    auto end() const { return entries_.end(); }

  private:
    Entries entries_;
    std::unordered_map<Key, typename Entries::iterator> places_;
};
