#pragma once

#include "engine/scene/node.h"

/// How a list lays out its cells, in design units.
struct SetView {
    float paddingleft = 0, paddingright = 0, paddingtop = 0, paddingbottom = 0;
    engine::Vec2 spacing;
    /// Rows that follow each other downwards; else columns to the right.
    bool Horizontal = true;
    /// Cells in a row, or in a column.
    int ConstrainCout = 1;
    bool Rolling = true;
    /// Of a list that keeps its newest rows in sight: how many of them, and whether it does.
    int ShowNumber = 10;
    bool ShowState = false;
};

/// Where the cell at a position (from 1) lies, measured from the content's upper left corner, and how large the content
/// is when this is its last cell.
struct GridPlace {
    engine::Vec2 position, contentSize;
};
GridPlace gridPlace(const SetView& view, engine::Vec2 cell, int position);

/// Makes a node's place count from its parent's upper left corner, as the cells of a grid do.
void hangFromCorner(engine::Node& node, engine::Vec2 pivot);
