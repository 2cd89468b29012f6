#pragma once

#include <functional>

/// Brings a match scene to life as soon as it is the active one, and enters the match.
class scene_game {
  public:
    /// For two or four players.
    static void init(int pCount);
    /// The leave button asks this first; filled in by whoever has the dialog.
    static inline std::function<void()> onLeave;
};
