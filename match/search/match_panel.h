#pragma once

#include "engine/scene/node.h"

/// The found players once more, over a match that has just been found: they move aside and leave the board to be seen.
struct MatchPanel {
    static void Show(engine::Node& root);
};
