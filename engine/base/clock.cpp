/*
 * Reads the wall clock and the steady clock, and draws random numbers for visuals.
 */
#include "engine/base/clock.h"

#include <chrono>
#include <random>

namespace engine {
namespace {

std::mt19937& generator() {
    // One generator per thread, so drawing needs no lock.
    thread_local std::mt19937 generator{std::random_device{}()};
    return generator;
}

}  // namespace

std::int64_t utcTicks() {
    using Ticks = std::chrono::duration<std::int64_t, std::ratio<1, 10'000'000>>;
    // 719,162 days of 86,400 seconds, in steps of 100 ns.
    constexpr std::int64_t From1To1970 = 621'355'968'000'000'000;
    return From1To1970 + std::chrono::floor<Ticks>(std::chrono::system_clock::now().time_since_epoch()).count();
}

double monotonicSeconds() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

float visualRandom(float low, float high) {
    return low < high ? std::uniform_real_distribution(low, high)(generator()) : low;
}

int visualRandomInt(int low, int high) {
    // The distribution includes both ends, hence high - 1: 0 and 3 give 0, 1 or 2. An empty range
    // gives low.
    return low < high ? std::uniform_int_distribution(low, high - 1)(generator()) : low;
}

}  // namespace engine
