/*
 * Posts the message as JSON text to the world; the receiver is looked up on delivery, and without
 * one the message is dropped.
 */
#include "desktop/answer.h"

#include "engine/host/host_bridge.h"
#include "engine/scene/world.h"

void answerGame(const nlohmann::ordered_json& message) {
    engine::World::instance().post([text = message.dump()] {
        if (const auto& receive = engine::HostBridge::instance().receive) receive(text);
    });
}
