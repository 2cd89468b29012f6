#pragma once

#include <algorithm>
#include <cmath>
#include <fstream>
#include <iterator>
#include <numbers>
#include <string>
#include <utility>
#include <vector>

#include "tests/support/temp_folder.h"

// Voices as files: SDL's "disk" driver opens devices by the names of files. Its clock runs somewhat slower than ours,
// so tones are found by their frequency, not by their place.

inline constexpr int Rate = 48000;

/// A tone of so many whole hertz that swells and fades, as a file that a microphone can read. It outlasts every test,
/// even on a busy machine.
inline std::string toneFile(const TempFolder& folder, int frequency) {
    constexpr int Seconds = 300;
    std::vector<float> second(Rate);
    for (std::size_t i = 0; i < second.size(); ++i) {
        const double t = static_cast<double>(i) / Rate, swell = .2 + .1 * std::sin(2 * std::numbers::pi * 3 * t);
        second[i] = static_cast<float>(swell * std::sin(2 * std::numbers::pi * frequency * t));
    }
    std::string bytes;
    for (int i = 0; i < Seconds; ++i)
        bytes.append(reinterpret_cast<const char*>(second.data()), second.size() * sizeof(float));
    return folder.write("tone" + std::to_string(frequency) + ".raw", bytes);
}

/// How strong a frequency is in what a speaker has played last.
inline double strengthIn(const std::string& file, double frequency) {
    std::ifstream stream(file, std::ios::binary);
    const std::string bytes(std::istreambuf_iterator<char>(stream), {});
    constexpr std::size_t Count = Rate / 2;
    if (bytes.size() / sizeof(float) < Count) return 0;
    std::vector<float> samples(Count);
    std::copy_n(bytes.end() - Count * sizeof(float), Count * sizeof(float), reinterpret_cast<char*>(samples.data()));
    const double factor = 2 * std::cos(2 * std::numbers::pi * frequency / Rate);
    double last = 0, before = 0;
    for (const float sample : samples) before = std::exchange(last, sample + factor * last - before);
    return 2 * std::sqrt(last * last + before * before - factor * last * before) / Count;
}
