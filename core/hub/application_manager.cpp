/*
 * Passes the engine's pause signal on to PauseEvent, provided the component still lives and a
 * function is set.
 */
#include "core/hub/application_manager.h"

#include "core/tools/loger.h"
#include "engine/scene/world.h"

void ApplicationManager::created() {
    engine::World::instance().onPause([self = engine::Ref(this)](bool paused) {
        if (!self) return;
        Loger::Debug(std::string("切前后台：") + (paused ? "True" : "False"));
        if (PauseEvent) PauseEvent(paused);
    });
}
