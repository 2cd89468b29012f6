#pragma once

#include <string>

#include "core/startup/startup_steps.h"

/// What the server's "endpoint" configuration says beside the addresses of GrpcClient, SocketClient and DataManager.
struct Endpoint {
    /// Whether wool coins can be cashed out.
    static inline int withdrawal_switch = 0;

    /// Takes everything over and moves the channel there. Throws, changing nothing, when a value is missing or of
    /// another kind than expected.
    static void apply(const std::string& configJson);
    /// Asks the server until it gives a usable configuration.
    static void GetConfig(const StartupSteps::Report& report);
};
