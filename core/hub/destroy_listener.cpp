/*
 * Hangs callbacks on the node's own destroy hooks and keeps their ids in one component per node,
 * so that they can be withdrawn.
 */
#include "core/hub/destroy_listener.h"

namespace nyFramework {

void destroyListener::AddListener(engine::Node& object, std::function<void()> callback) {
    destroyListener* listener = object.get<destroyListener>();
    if (!listener) listener = &object.add<destroyListener>();
    listener->EventDestroy.push_back(object.onDestroy(std::move(callback)));
}

void destroyListener::SetListener(engine::Node& object, std::function<void()> callback) {
    RemoveListener(object);
    AddListener(object, std::move(callback));
}

void destroyListener::RemoveListener(engine::Node& object) {
    destroyListener* const listener = object.get<destroyListener>();
    if (!listener) return;
    // The hooks belong to the node: if only the component were removed, the callbacks would still
    // run.
    for (const engine::Node::HookId hook : listener->EventDestroy) object.removeOnDestroy(hook);
    object.removeComponent(*listener);
}

}  // namespace nyFramework
