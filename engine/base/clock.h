#pragma once

#include <cstdint>

namespace engine {

/// UTC in steps of 100 ns since the year 1, also while the device sleeps.
std::int64_t utcTicks();
/// Seconds since some moment in the past, for measuring.
double monotonicSeconds();

/// For what is only seen; what decides a match has its own generator.
float visualRandom(float low, float high);
/// From low up to, but without, high.
int visualRandomInt(int low, int high);

}  // namespace engine
