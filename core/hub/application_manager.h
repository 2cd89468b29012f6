#pragma once

#include <functional>

#include "engine/scene/component.h"

/// Tells the start-up when the application goes to the background and when it comes back.
class ApplicationManager final : public engine::Component {
  public:
    static inline std::function<void(bool paused)> PauseEvent;

  protected:
    void created() override;
};
