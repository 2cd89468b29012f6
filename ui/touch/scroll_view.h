#pragma once

#include "engine/scene/component.h"
#include "ui/touch/ny_toucher.h"

/// On a scroll rectangle: remembers that a finger has dragged it. Whoever has dealt with that clears the flag.
class ScrollView final : public engine::Component {
  public:
    bool SliderEnd = false;

    std::unique_ptr<engine::Component> copy() const override { return std::make_unique<ScrollView>(); }

  protected:
    void created() override {
        ny_toucher& toucher = ny_toucher::of(node());
        toucher.event_mBegin.add([this](engine::Vec2) { SliderEnd = true; });
        toucher.event_up.add([this](engine::Vec2) { SliderEnd = true; });
    }
};
