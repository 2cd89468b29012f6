#pragma once

/// Builds the lobby when its scene has become the active one.
class scene_main {
  public:
    static void init();

  private:
    static void enter();
    static void preload_ui();
};
