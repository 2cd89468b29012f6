#pragma once

#include <algorithm>
#include <iterator>
#include <memory>
#include <vector>

namespace nyFramework {

/// A list of lists, some of which may be missing. Whoever names a place that does not exist gets nothing, and changes
/// nothing.
template <class T>
class List2 {
  public:
    using Inner = std::shared_ptr<std::vector<T>>;

    int Count() const { return static_cast<int>(list.size()); }
    Inner get(int i) const { return has(list, i) ? list.begin()[i] : nullptr; }
    /// The type's default when there is none.
    T get(int i, int j) const {
        const Inner inner = get(i);
        return inner && has(*inner, j) ? inner->begin()[j] : T{};
    }

    void add(Inner inner) { list.push_back(std::move(inner)); }
    /// Makes the inner list when it is missing.
    void add(T t, int i) {
        if (!has(list, i)) return;
        Inner& inner = list.begin()[i];
        if (!inner) inner = std::make_shared<std::vector<T>>();
        inner->push_back(std::move(t));
    }
    void addRange(const std::vector<T>& range, int i) {
        if (const Inner inner = get(i)) std::copy(range.begin(), range.end(), std::back_inserter(*inner));
    }
    /// The first that equals `t`.
    void remove(const T& t, int i) {
        const Inner inner = get(i);
        if (!inner) return;
        const auto found = std::find(inner->begin(), inner->end(), t);
        if (found != inner->end()) inner->erase(found);
    }
    void removeAt(int i, int j) {
        if (const Inner inner = get(i); inner && has(*inner, j)) inner->erase(inner->begin() + j);
    }
    void remoteAt(int i) {
        if (has(list, i)) list.erase(list.begin() + i);
    }

  private:
    template <class Any>
    static bool has(const std::vector<Any>& all, int i) {
        return i >= 0 && i < static_cast<int>(all.size());
    }
    std::vector<Inner> list;
};

struct Util_List {
    template <class T>
    static List2<T> newList2() {
        return {};
    }
};

}  // namespace nyFramework
