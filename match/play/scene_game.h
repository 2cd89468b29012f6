#pragma once

/// Brings a match scene to life as soon as it is the active one, and enters the match.
struct scene_game {
    /// For two or four players.
    static void init(int pCount);
};
