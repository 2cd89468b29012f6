#pragma once

#include "engine/host/host_bridge.h"

/// The advert network. The server books what a film brings; without that there is no reward.
struct Adverts {
    static void init();
    static void show(const engine::HostBridge::Values& values);
};
