#pragma once

#include <chrono>
#include <thread>

#include "engine/world.h"

/// A frame, with a moment before it for what other threads do.
inline void stepFrame(float seconds) {
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
    engine::World::instance().step(seconds);
}

/// Runs frames until `ready` holds; false when it never does.
template <class Ready>
bool stepUntil(Ready ready, float seconds = 1 / 60.f) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
    while (!ready()) {
        if (std::chrono::steady_clock::now() > end) return false;
        stepFrame(seconds);
    }
    return true;
}
