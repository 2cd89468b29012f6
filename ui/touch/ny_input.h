#pragma once

#include "engine/scene/component.h"

/// A place for text that the phone writes into: touching it asks the phone for its keyboard.
class ny_input final : public engine::Component {
  public:
    static void EnableInput();
    std::unique_ptr<engine::Component> copy() const override { return std::make_unique<ny_input>(); }

  protected:
    void created() override;
};
