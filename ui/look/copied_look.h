#pragma once

namespace engine {
class Node;
}

/// Gives an image the face of another one, mostly of a hidden child that keeps the look of a state: its plush box, or
/// its picture.
void copyLook(const engine::Node& from, engine::Node& to);
