#pragma once

#include <chrono>
#include <thread>

#include "core/hub/frame_hub.h"
#include "engine/scene/world.h"
#include "net/rpc/grpc_client.h"
#include "net/rpc/grpc_client_thread.h"

/// A client without a window: a frame hub that a test steps by hand.
struct Client {
    Client() {
        engine::World::reset();
        nyFramework::ny_update::make();
        GrpcClientThread::rest = 1;
    }
    ~Client() { engine::World::reset(); }

    /// Runs frames until `done`; false when that takes too long.
    template <class Done>
    static bool until(Done done, int milliseconds = 60'000) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(milliseconds);
        while (!done()) {
            if (std::chrono::steady_clock::now() > end) return false;
            nyFramework::ny_update::Step(0.001f);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return true;
    }
};

/// Sends the client's calls there, in plain.
inline void askServer(int port) {
    GrpcClient::def_IP = "127.0.0.1";
    GrpcClient::def_Port = port;
    GrpcClient::Init();
}
