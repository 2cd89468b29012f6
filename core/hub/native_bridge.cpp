/*
 * Carries messages between the client and the phone through the one host bridge. Outgoing calls
 * pass through host(), which also connects the way back, so either the first send or the
 * component's creation opens it. Incoming text is parsed, its key is lowered and looked up in the
 * handler table, and the handler found gets the whole message.
 */
#include "core/hub/native_bridge.h"

#include <map>
#include <nlohmann/json.hpp>

#include "core/tools/guard.h"
#include "core/tools/loger.h"
#include "core/tools/strings.h"
#include "engine/scene/node.h"
#include "engine/scene/world.h"

namespace nyFramework {

namespace {

std::map<std::string, std::shared_ptr<const nyNative::Handler>>& handlers() {
    static std::map<std::string, std::shared_ptr<const nyNative::Handler>> event_dict;
    return event_dict;
}

/// The phone, told where its messages go.
engine::HostBridge& host() {
    engine::HostBridge& bridge = engine::HostBridge::instance();
    // A receiver that is already set stays.
    if (!bridge.receive) bridge.receive = nyNative::SendToGame;
    return bridge;
}

}  // namespace

void nyNative::SendToNative(const std::string& key, const std::string& method,
                            const engine::HostBridge::Values& values) {
    host().send({key, method, values});
}

void nyNative::AddListener(const std::string& key, Handler handler) {
    // Stored under the lowered key, so "PayDone" is found by a message for "PAYDONE". Replacing
    // swaps the pointer, and a handler that is running keeps its own copy.
    handlers()[lowerCase(key)] = std::make_shared<const Handler>(std::move(handler));
}

void nyNative::RemoveListener(const std::string& key) {
    handlers().erase(key);
}

void nyNative::SendToGame(const std::string& data) {
    // Broken JSON, a lacking "key" or one that is no text throws in here, before any handler is
    // looked up.
    guarded("message of the phone", "SendToGame", [&] {
        const nlohmann::json message = nlohmann::json::parse(data);
        const std::string key = message.at("key").get<std::string>();
        const auto found = handlers().find(lowerCase(key));
        if (found == handlers().end()) return Loger::Debug("[Native] no found key: " + key);
        const auto running = found->second;  // it may remove itself
        (*running)(message);
    });
}

void nyNative::created() {
    // A second component gives up its whole node, and the first one stays.
    if (ins && ins.get() != this) return node().destroy();
    ins = this;
    engine::World::instance().keepAlive(node());
    host();
}

}  // namespace nyFramework
