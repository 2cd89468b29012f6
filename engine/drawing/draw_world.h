#pragma once

namespace engine {

class Node;
class Painter;

/// Draws all canvases of the world, lowest order first.
void drawWorld(Painter& painter);

/// Draws a node that was just hidden for some more frames, while it shrinks to `scale` and clears. For everybody but
/// the eye it is gone at once.
void drawLeaving(Node& node, float seconds, float scale);

}  // namespace engine
