#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/scene/curve.h"

/// Tells the engine what core's `<part type="..."/>` elements add to the objects of a scene.
/// `findCurve` gives the curves that the scenes name; absent ones are none.
void registerSceneParts(std::function<std::shared_ptr<const engine::Curve>(const std::string& name)> findCurve);
