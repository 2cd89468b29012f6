/*
 * Holds the one host that the client talks to, made silent on first use, and lets the silent one
 * answer through the world's queue.
 */
#include "engine/host/host_bridge.h"

#include <nlohmann/json.hpp>

#include "engine/host/device.h"
#include "engine/scene/world.h"

namespace engine {
namespace {

std::unique_ptr<HostBridge> host;

}  // namespace

HostBridge& HostBridge::instance() {
    if (!host) host = std::make_unique<SilentHost>();
    return *host;
}

// With a host already in place, its receive replaces whatever the new bridge brought along, even
// if it is empty.
void HostBridge::setInstance(std::unique_ptr<HostBridge> bridge) {
    if (!bridge) bridge = std::make_unique<SilentHost>();
    // Whoever listens to the host listens to the next one too.
    if (host) bridge->receive = host->receive;
    host = std::move(bridge);
}

void SilentHost::send(const Message& message) {
    sent.push_back(message);
    if (message.key == "sysInfo")
        answer(nlohmann::ordered_json{{"key", "sysInfo"},
                                      {"method", message.method},
                                      {"local", Device::locale()},
                                      {"timeZone", Device::timeZone()}}
                   .dump());
}

void SilentHost::answer(const std::string& json) {
    World::instance().post([json] {
        // Looks for the host only when the task runs: by then setInstance may have destroyed the
        // one that posted it.
        if (host && host->receive) host->receive(json);
    });
}

}  // namespace engine
