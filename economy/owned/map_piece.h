#pragma once

#include "engine/elements/image.h"

/// Where a piece lies in its map, counted from 1; 0 when no map has it.
int puzzlePoint(int piece);

/// Shows the piece's map, and of the pieces over it only this one. They are called by their places.
void showMapPiece(int piece, engine::Image& map, engine::Node& pieces);
