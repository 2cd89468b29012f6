#pragma once

#include <algorithm>
#include <array>
#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <utility>
#include <vector>

/// The deterministic generator behind everything that decides a board. Client and server make the same
/// draws only while seeding, float conversion and the order of draws stay exactly as they are here.
class ny_Random {
  public:
    /// The running match's generator: replaced, never rewound, at every turn.
    static ny_Random gameRandom;
    /// Clock-seeded, for choices that the server does not check.
    static ny_Random& ins();
    /// Where debug lines go; none until the core sets it, so that this library stands alone.
    static inline void (*log)(const std::string& line) = nullptr;

    explicit ny_Random(std::int64_t seed);
    /// Continues a generator of this seed that has already made `count` draws.
    ny_Random(std::int64_t seed, int count);

    std::int64_t Sead() const { return seed_; }
    int count() const { return count_; }

    std::int64_t __temper();
    float RandomValue();
    int RangeInt(int min, int max);
    float RangeFloat(float min, float max);
    /// An index into a list of this size, with one draw: RangeInt's topmost draws would lie behind its end.
    int indexBelow(int size);
    /// Any element of a list, with one draw.
    template <class List>
    const auto& elementOf(const List& list) {
        return std::begin(list)[indexBelow(static_cast<int>(std::size(list)))];
    }

    /// `count` distinct elements of the list, in list order.
    template <class T>
    std::vector<T> GetRandomInList(const std::vector<T>& list, int count);
    /// The same choice as ascending indices into a list of `size` > chosen.size() elements.
    void chooseIndices(int size, std::span<int> chosen);

    template <class Array>
    void RandomArray(Array& array);
    template <class T>
    void RandomList(std::vector<T>& list) {
        RandomArray(list);
    }

    void Print(const std::string& key) const;

    static float Range() { return ins().RandomValue(); }
    static int Range(int min, int max) { return ins().RangeInt(min, max); }
    static float Range(float min, float max) { return ins().RangeFloat(min, max); }
    template <class Array>
    static void rArray(Array& array) {
        ins().RandomArray(array);
    }
    template <class T>
    static void rList(std::vector<T>& list) {
        ins().RandomArray(list);
    }

  private:
    static constexpr std::size_t words = 624;

    void seedWords();
    void __twister();
    void skip(int draws);

    std::int64_t seed_;
    int count_ = 0;
    std::size_t state_ = 0;
    std::array<std::uint32_t, words> register_;
};

template <class T>
std::vector<T> ny_Random::GetRandomInList(const std::vector<T>& list, int count) {
    const int size = static_cast<int>(list.size());
    if (count >= size) return list;
    std::vector<int> chosen(static_cast<std::size_t>(std::max(count, 0)));
    chooseIndices(size, chosen);
    std::vector<T> result;
    result.reserve(chosen.size());
    for (int index : chosen) result.push_back(list.begin()[index]);
    return result;
}

/// Not a fair shuffle, but the one that both sides make.
template <class Array>
void ny_Random::RandomArray(Array& array) {
    const auto first = std::begin(array);
    const int size = static_cast<int>(std::size(array));
    for (int i = 0; i < size; ++i) {
        const int other = indexBelow(size);
        if (other != i) std::swap(first[i], first[other]);
    }
}
