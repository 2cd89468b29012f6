/*
 * Connects the type names used in scenes with factories that build the matching components. Parts
 * without settings share one template that ignores the attributes, while the curve part looks its
 * data up by name and throws if there is none.
 */
#include "core/startup/scene_parts.h"

#include <stdexcept>

#include "core/hub/frame_hub.h"
#include "core/hub/native_bridge.h"
#include "core/startup/game_entrance.h"
#include "core/startup/game_manager.h"
#include "engine/files/template.h"

namespace {

template <class Part>
void registerPlain(const std::string& type) {
    engine::registerPart(type, [](const engine::Attributes&) { return std::make_unique<Part>(); });
}

}  // namespace

void registerSceneParts(std::function<std::shared_ptr<const engine::Curve>(const std::string&)> findCurve) {
    registerPlain<GameEntrance>("GameEntrance");
    registerPlain<nyFramework::ny_update>("ny_update");
    registerPlain<nyFramework::nyNative>("nyNative");
    registerPlain<CheckTest>("CheckTest");
    // The factory holds its own copy of findCurve, since it is called after this function has
    // returned.
    engine::registerPart("ny_animationCurve", [findCurve](const engine::Attributes& attributes) {
        const std::string& name = attributes.at("curve");
        const auto curve = findCurve(name);
        if (!curve) throw std::runtime_error("there is no curve " + name);
        return std::make_unique<engine::NamedCurve>(name, *curve);
    });
}
