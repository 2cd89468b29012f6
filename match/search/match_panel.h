#pragma once

#include <functional>

#include "engine/scene/node.h"

/// The found players once more, over a match that has just been found: they move aside and leave the board to be seen.
struct MatchPanel {
    static void Show(engine::Node& root);
    /// How they do it: the players to both sides, the card between them down, so far and in so many seconds.
    static void moveAside(engine::Node& root, float cardWay, float cardSeconds, std::function<float(float)> curve = {});
};
