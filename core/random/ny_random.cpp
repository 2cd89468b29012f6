/*
 * Produces a repeatable stream of 32-bit numbers with the Mersenne Twister and shapes it into
 * floats, ranges, indices and sorted selections. A constructor spreads the seed over `register_`;
 * `__temper` then hands out one word per draw and renews the block whenever `state_` is back at 0.
 * The range methods draw through it too, so `count_` tells how far the stream has run.
 */
#include "core/random/ny_random.h"

#include <chrono>

namespace {

constexpr std::size_t offset = 397;
constexpr int longestReplay = 10000;

std::int64_t clockSeed() {
    return std::chrono::system_clock::now().time_since_epoch().count();
}

std::uint32_t twisted(std::uint32_t upper, std::uint32_t lower, std::uint32_t far) {
    const std::uint32_t y = (upper & 0x80000000u) | (lower & 0x7fffffffu);
    return far ^ (y >> 1) ^ (y & 1u ? 0x9908b0dfu : 0u);
}

}  // namespace

ny_Random ny_Random::gameRandom(clockSeed());

ny_Random& ny_Random::ins() {
    static ny_Random instance(clockSeed());
    return instance;
}

ny_Random::ny_Random(std::int64_t seed) : seed_(seed) {
    if (log) log("========== 初始化随机种子 ：" + std::to_string(seed));
    seedWords();
}

ny_Random::ny_Random(std::int64_t seed, int count) : seed_(seed) {
    if (log) log("============= 初始化随机种子：" + std::to_string(seed) + " count:" + std::to_string(count));
    seedWords();
    if (count > 0 && count <= longestReplay) skip(count);
}

/// All 64 bits of the seed take part in the second word; from then on every word has 32.
void ny_Random::seedWords() {
    const auto seed = static_cast<std::uint64_t>(seed_);
    std::uint32_t word = static_cast<std::uint32_t>(seed ^ static_cast<std::uint64_t>(seed_ >> 30));
    register_[0] = static_cast<std::uint32_t>(seed);
    for (std::size_t i = 1; i < words; ++i) {
        register_[i] = 1812433253u * word + static_cast<std::uint32_t>(i);
        word = register_[i] ^ (register_[i] >> 30);
    }
}

void ny_Random::__twister() {
    auto& r = register_;
    std::size_t i = 0;
    for (; i < words - offset; ++i) r[i] = twisted(r[i], r[i + 1], r[i + offset]);
    // From here `i + offset - words` points at words that the first loop has already renewed, so
    // both loops must run upwards and in this order.
    for (; i < words - 1; ++i) r[i] = twisted(r[i], r[i + 1], r[i + offset - words]);
    r[words - 1] = twisted(r[words - 1], r[0], r[offset - 1]);
}

/// Draws whose results nobody wants need only the twists.
void ny_Random::skip(int draws) {
    count_ += draws;
    // Correct only from a block's start, as right after seeding: 700 draws need two twists, at
    // draws 1 and 625, and leave `state_` at 76.
    for (; draws > 0; draws -= int{words}) __twister();
    state_ = static_cast<std::size_t>(count_) % words;
}

std::int64_t ny_Random::__temper() {
    ++count_;
    if (state_ == 0) __twister();
    std::uint32_t y = register_[state_];
    state_ = state_ + 1 == words ? 0 : state_ + 1;
    y ^= y >> 11;
    y ^= (y << 7) & 0x9d2c5680u;
    y ^= (y << 15) & 0xefc60000u;
    return y ^ (y >> 18);
}

float ny_Random::RandomValue() {
    // Both ends can occur: 4294967295 gives exactly 1, and so do its nearest neighbours once
    // rounded to float.
    return static_cast<float>(static_cast<double>(__temper()) / 4294967295.0);
}

int ny_Random::RangeInt(int min, int max) {
    // An empty range costs no draw, so `count_` stays where it is.
    if (max <= min) return min;
    return min + static_cast<int>(static_cast<float>(max - min) * RandomValue());
}

float ny_Random::RangeFloat(float min, float max) {
    if (max <= min) return min;
    const float scaled = (max - min) * RandomValue();
    return scaled + min;
}

int ny_Random::indexBelow(int size) {
    return std::min(RangeInt(0, size), size - 1);
}

void ny_Random::chooseIndices(int size, std::span<int> chosen) {
    for (std::size_t count = 0; count < chosen.size(); ++count, --size) {
        int index = indexBelow(size);
        std::size_t place = 0;
        // `index` counts only the free places, so each chosen one at or below it pushes it up.
        // With 1 and 3 chosen, a draw of 1 becomes 2, stops before 3 and is inserted between them.
        while (place < count && index >= chosen[place]) {
            ++place;
            ++index;
        }
        std::ranges::copy_backward(chosen.subspan(place, count - place), chosen.begin() + static_cast<long>(count + 1));
        chosen[place] = index;
    }
}

void ny_Random::Print(const std::string& key) const {
    if (log) {
        log(key + " ============ 随机信息：种子" + std::to_string(seed_) + " count:" + std::to_string(count_));
    }
}
