#pragma once

#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <fstream>
#include <string>
#include <thread>

#include "engine/scene/world.h"

/// Whether another thread of this process runs, or waits for the processor or the disk.
inline bool othersWork() {
    const std::string own = std::to_string(gettid());
    for (const auto& thread : std::filesystem::directory_iterator("/proc/self/task")) {
        if (thread.path().filename() == own) continue;
        std::string status;
        std::getline(std::ifstream(thread.path() / "stat"), status);
        // The state stands behind the thread's name in brackets.
        const std::size_t name = status.rfind(')');
        if (name == status.npos || name + 2 >= status.size()) continue;
        if (const char state = status[name + 2]; state == 'R' || state == 'D') return true;
    }
    return false;
}

/// A frame, with a moment before it for what other threads do.
inline void stepFrame(float seconds) {
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
    engine::World::instance().step(seconds);
}

/// Runs frames until `ready` holds; false when it never does.
template <class Ready>
bool stepUntil(Ready ready, float seconds = 1 / 60.f) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(60);
    while (!ready()) {
        if (std::chrono::steady_clock::now() > end) return false;
        stepFrame(seconds);
    }
    return true;
}

/// Runs frames for a second of the game, and lets everything under way come to its end, however busy the machine is.
inline void settle() {
    for (int i = 0; i < 50; ++i) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(1);
        while (othersWork() && std::chrono::steady_clock::now() < end)
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        stepFrame(0.02f);
    }
}
