#pragma once

namespace engine {
class Node;
}

/// Brings a match scene to life as soon as it is the active one.
struct scene_game {
    /// Enters the match of two or four players.
    static void init(int pCount);
    /// Only what every match has. The scene's canvas comes back.
    static engine::Node& wire(int pCount, int rounds);
};
