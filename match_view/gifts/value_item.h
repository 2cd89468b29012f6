#pragma once

#include <functional>
#include <memory>

#include "engine/elements/text.h"
#include "engine/scene/node.h"
#include "ui/look/tweens.h"

namespace Game {

/// What a gift has brought a player: it swells over his doll, rises and fades.
class ValueItem {
  public:
    enum class Mark { wealth, charm };

    /// On a copy of the template.
    explicit ValueItem(engine::Node& copy);
    ~ValueItem();
    ValueItem(const ValueItem&) = delete;
    ValueItem& operator=(const ValueItem&) = delete;

    /// Over the doll that stands with its feet there. `done` runs when nothing is seen of it any more.
    void Init(const engine::Node& doll, std::int64_t value, Mark mark, std::function<void()> done);

  private:
    engine::Ref<engine::Node> sceneObject;
    std::shared_ptr<tweenPosition> tp;
    std::shared_ptr<tweenAlpha> ta;
    std::shared_ptr<tweenScale> ts;
};

}  // namespace Game
