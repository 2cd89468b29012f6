#pragma once

#include <functional>

/// Builds the lobby when its scene has become the active one.
class scene_main {
  public:
    static void init();
    /// Runs once, when the lobby stands for the first time.
    static inline std::function<void()> onFirstEnter;

  private:
    static void enter();
    static void preload_ui();
};
