/*
 * Forwards lines to the engine's log while isDebug is on, adding the context's name in brackets.
 */
#include "core/tools/loger.h"

#include "engine/scene/node.h"

void Loger::write(engine::LogLevel level, std::string_view message, const engine::Node* context) {
    if (!isDebug) return;
    if (!context) return engine::log(level, message);
    engine::log(level, std::string(message) + " (" + context->name() + ")");
}
