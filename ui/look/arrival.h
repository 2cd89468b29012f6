#pragma once

#include "engine/base/geometry.h"
#include "engine/scene/component.h"
#include "engine/scene/graphic.h"

/// On a template: its node swells into place whenever it is shown, and shrinks and clears when it is hidden.
class Arrival final : public engine::Component {
  public:
    static constexpr float Dialog = .8f;

    /// From this part of its size; from 1 it is simply there.
    explicit Arrival(float from = Dialog) : from_(from) {}
    std::unique_ptr<engine::Component> copy() const override { return std::make_unique<Arrival>(from_); }

  protected:
    void created() override;
    void enabled() override;
    void update(float seconds) override;
    void disabled() override;

  private:
    float sizeAt(float v) const;
    void show(float v);

    float from_, time_ = 0;
    engine::Vec2 size_;
    /// What darkens everything behind a dialog comes with it.
    engine::Ref<engine::Graphic> shade_;
    float darkness_ = 0;
};
