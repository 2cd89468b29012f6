/*
 * Fixes the exact sequence of ny_Random, so that a seed and a count of draws are enough to restore
 * a generator. The raw outputs come first; ranges and list choices build on them. The tests also
 * check how many draws such calls use up, since a wrong count would make a replay continue
 * elsewhere.
 */
#include <gtest/gtest.h>

#include <numeric>

#include "core/random/ny_random.h"

namespace {

// Takes the generator by value, so looking ahead does not move the caller's.
std::vector<std::int64_t> draws(ny_Random random, size_t count) {
    std::vector<std::int64_t> result;
    while (result.size() < count) result.push_back(random.__temper());
    return result;
}

std::vector<int> upTo(int size) {
    std::vector<int> list(static_cast<std::size_t>(size));
    std::iota(list.begin(), list.end(), 0);
    return list;
}

TEST(Random, OutputsForSeedAndCount) {
    using List = std::vector<std::int64_t>;
    // Seed, draws already made, next outputs. Skipping 3 of seed 1 starts at its fourth output,
    // 4005303368; a count of 10001 starts at the first again.
    const std::tuple<std::int64_t, int, List> cases[] = {
        {5489, 0, {3499211612, 581869302, 3890346734}},
        {1, 0, {1791095845, 4282876139, 3093770124, 4005303368, 491263}},
        {1, 3, {4005303368, 491263}},
        {1, 10001, {1791095845, 4282876139}},
        {(std::int64_t{1} << 40) + 1, 0, {2586638002, 672708904, 2643404405}},
        {-1, 0, {3363249070, 2546248239, 3071714933}},
        {593, 9011, {3579139297, 110753368, 722493629}},
    };
    for (const auto& [seed, count, expected] : cases) {
        EXPECT_EQ(draws(ny_Random(seed, count), expected.size()), expected) << seed << " after " << count;
    }
}

TEST(Random, ReplayContinuesWhereDrawingStopped) {
    ny_Random drawn(20220817);
    for (int count = 0; count <= 10000; ++count) {
        if (count % 624 <= 1 || count == 10000) {
            // At this point `drawn` has made exactly `count` draws, one per round.
            ny_Random replayed(20220817, count);
            EXPECT_EQ(replayed.count(), count);
            EXPECT_EQ(draws(replayed, 3), draws(drawn, 3)) << count;
        }
        drawn.__temper();
    }
}

TEST(Random, RangesAreSinglePrecision) {
    ny_Random six(1), five(1), real(1), narrow(593, 9011);
    for (int expected : {2, 5, 4, 5, 0, 0, 1, 5, 0, 1}) EXPECT_EQ(six.RangeInt(0, 6), expected);
    for (int expected : {2, 4, 3, 4, 0}) EXPECT_EQ(five.RangeInt(0, 5), expected);
    for (float expected : {0.417022f, 0.9971848f, 0.7203245f}) EXPECT_NEAR(real.RangeFloat(0, 1), expected, 1e-7);
    // The first output here, 3579139297, divided by 2^32 and times 6 is about 4.9999998, which
    // single precision rounds to 5.
    for (int expected : {5, 0, 1, 4, 5}) EXPECT_EQ(narrow.RangeInt(0, 6), expected);
}

TEST(Random, EmptyRangesDrawNothing) {
    ny_Random random(1);
    EXPECT_EQ(random.RangeInt(3, 3), 3);
    EXPECT_EQ(random.RangeInt(5, 2), 5);
    EXPECT_EQ(random.RangeFloat(2, 1), 2);
    EXPECT_EQ(random.count(), 0);
}

TEST(Random, ListChoices) {
    ny_Random pair(1), ten(20220817), shuffle(1);
    EXPECT_EQ(pair.GetRandomInList(std::vector{10, 20, 30, 40, 50}, 2), (std::vector{30, 50}));
    EXPECT_EQ(ten.GetRandomInList(upTo(48), 10), (std::vector{2, 7, 8, 16, 22, 24, 28, 31, 44, 46}));
    std::vector<int> list = upTo(5);
    shuffle.RandomList(list);
    EXPECT_EQ(list, (std::vector{0, 4, 3, 1, 2}));
}

TEST(Random, ListChoicesDrawOncePerElement) {
    // Size, number wanted, draws expected. Taking the whole list or more needs no draw, and a
    // negative number counts as none.
    const std::tuple<int, int, int> cases[] = {{5, 5, 0}, {5, 9, 0}, {5, 1, 1}, {5, 4, 4}, {5, 0, 0}, {5, -1, 0}};
    for (const auto& [size, count, expected] : cases) {
        ny_Random random(7);
        EXPECT_EQ(random.GetRandomInList(upTo(size), count).size(), std::clamp(count, 0, size));
        EXPECT_EQ(random.count(), expected) << count << " of " << size;
    }
    ny_Random random(7);
    std::vector<int> none, one{1};
    random.RandomList(none);
    EXPECT_EQ(random.count(), 0);
    random.RandomList(one);
    // A single element still costs a draw.
    EXPECT_EQ(random.count(), 1);
}

}  // namespace
