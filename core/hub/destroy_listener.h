#pragma once

#include <functional>
#include <vector>

#include "engine/scene/node.h"

namespace nyFramework {

/// Ties clean-up to a scene object: the callbacks run once, in the order added, when the object is destroyed.
class destroyListener final : public engine::Component {
  public:
    static void AddListener(engine::Node& object, std::function<void()> callback);
    /// Replaces all earlier callbacks of the object.
    static void SetListener(engine::Node& object, std::function<void()> callback);
    /// Forgets the object's callbacks without running them.
    static void RemoveListener(engine::Node& object);

  private:
    std::vector<engine::Node::HookId> EventDestroy;
};

}  // namespace nyFramework
