#pragma once

#include <string>

#include "core/hub/tweener.h"
#include "engine/scene/curve.h"

namespace nyFramework {

/// The easing curves that lie in the scene, by name.
class ny_animationCurve {
  public:
    /// None when the scene has no curve of that name.
    static engine::Ref<const engine::NamedCurve> getCurve(const std::string& name);
    /// The curve as an easing function, for tweens. Where there is no such curve (any more) the way is straight.
    static ny_delegate_ff easing(const std::string& name);
};

}  // namespace nyFramework
