#include "core/scene_parts.h"

#include <stdexcept>

#include "core/frame_hub.h"
#include "core/game_entrance.h"
#include "core/game_manager.h"
#include "core/native_bridge.h"
#include "engine/template.h"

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
    engine::registerPart("ny_animationCurve", [findCurve](const engine::Attributes& attributes) {
        const std::string& name = attributes.at("curve");
        const auto curve = findCurve(name);
        if (!curve) throw std::runtime_error("there is no curve " + name);
        return std::make_unique<engine::NamedCurve>(name, *curve);
    });
}
