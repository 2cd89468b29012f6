#pragma once

#include "engine/component.h"

/// On a template: its node swells into place whenever it is shown.
class Arrival final : public engine::Component {
  public:
    std::unique_ptr<engine::Component> copy() const override { return std::make_unique<Arrival>(); }

  protected:
    void enabled() override;
    void update(float seconds) override;
    void disabled() override;

  private:
    float time_ = 0;
};
