#pragma once

#include <memory>

#include "engine/scene/component.h"

namespace engine {

/// Places the active children of its node in a row, a column or a grid, and may size the node to them.
class LayoutGroup final : public Component {
  public:
    enum class Kind { Row, Column, Grid };
    struct Rules {
        Kind kind = Kind::Row;
        float gapX = 0, gapY = 0;
        float left = 0, top = 0, right = 0, bottom = 0;
        int columns = 3;
        bool fitX = false, fitY = false;
    };

    explicit LayoutGroup(const Rules& rules) : rules_(rules) {}
    const Rules& rules() const { return rules_; }
    void arrange();
    std::unique_ptr<Component> copy() const override;

  private:
    const Rules rules_;
};

}  // namespace engine
