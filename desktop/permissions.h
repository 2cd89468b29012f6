#pragma once

#include "engine/host/host_bridge.h"

/// What the phone's user lets the game use.
struct Permissions {
    static bool isGranted(const std::string& permission);
    /// Does not ask who has said "never".
    static void ask(const std::string& permission, std::function<void(engine::Permission)> answered);
};
