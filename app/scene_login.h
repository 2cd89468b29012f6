#pragma once

/// The login scene: its progress bar, and the dialog that sends the player to the store.
class scene_login {
  public:
    static void init();
    /// Moves the bar towards `n` in half a second, or to its end at once when `p` is 1.
    static void setProcess(float p, float n);
    static void OpenLoadVersions();
};
