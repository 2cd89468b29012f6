/*
 * Finds scene curves by name; an easing looks its curve up once and tests on each call whether it
 * still exists.
 */
#include "core/hub/curves.h"

namespace nyFramework {

engine::Ref<const engine::NamedCurve> ny_animationCurve::getCurve(const std::string& name) {
    return engine::NamedCurve::find(name);
}

ny_delegate_ff ny_animationCurve::easing(const std::string& name) {
    return [curve = getCurve(name)](float share) { return curve ? curve->curve().at(share) : share; };
}

}  // namespace nyFramework
