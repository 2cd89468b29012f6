#pragma once

#include <chrono>
#include <thread>

#include "engine/world.h"

/// Runs frames until `ready` holds; false when it never does.
template <class Ready>
bool stepUntil(Ready ready, std::chrono::seconds longest = std::chrono::seconds(20)) {
    const auto end = std::chrono::steady_clock::now() + longest;
    while (!ready()) {
        if (std::chrono::steady_clock::now() > end) return false;
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        engine::World::instance().step(1 / 60.f);
    }
    return true;
}
