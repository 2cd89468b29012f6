#include "engine/host/host_bridge.h"

#include <nlohmann/json.hpp>

#include "engine/host/device.h"
#include "engine/scene/world.h"

namespace engine {
namespace {

std::unique_ptr<HostBridge> host;

}  // namespace

HostBridge& HostBridge::instance() {
    if (!host) host = std::make_unique<LocalHost>();
    return *host;
}

void HostBridge::setInstance(std::unique_ptr<HostBridge> bridge) {
    if (!bridge) bridge = std::make_unique<LocalHost>();
    // Whoever listens to the host listens to the next one too.
    if (host) bridge->receive = host->receive;
    host = std::move(bridge);
}

void LocalHost::send(const Message& message) {
    sent.push_back(message);
    if (message.key == "sysInfo")
        answer(nlohmann::ordered_json{{"key", "sysInfo"},
                                      {"method", message.method},
                                      {"local", Device::locale()},
                                      {"timeZone", Device::timeZone()}}
                   .dump());
    if (message.key == "Coffer" && message.method == "init")
        answer(R"({"key": "coffer", "method": "init_goods", "channels": [1], "1": [
            {"name": "A handful of diamonds", "goodsId": 1, "gPrice": "$0.99", "ticket": "60"},
            {"name": "A bag of diamonds", "goodsId": 2, "gPrice": "$4.99", "ticket": "320"},
            {"name": "A chest of diamonds", "goodsId": 3, "gPrice": "$9.99", "ticket": "680"}]})");
}

void LocalHost::answer(const std::string& json) {
    World::instance().post([json] {
        if (host && host->receive) host->receive(json);
    });
}

}  // namespace engine
