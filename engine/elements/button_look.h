#pragma once

#include <memory>

#include "engine/scene/component.h"

namespace engine {

/// On a box that lies over all of a button: another look of it. While it is shown it stands in for the button's own
/// box, so that nothing lies behind it, and sinks under the finger in its place.
class ButtonLook final : public Component {
  public:
    std::unique_ptr<Component> copy() const override { return std::make_unique<ButtonLook>(); }
};

}  // namespace engine
