/*
 * Works out where a cell of a uniform grid lies and how large the content must be to hold the grid
 * up to that cell's line. The positions are for cells hung from the top left corner by their
 * middle, which hangFromCorner sets up.
 */
#include "ui/lists/set_view.h"

#include <algorithm>

GridPlace gridPlace(const SetView& view, engine::Vec2 cell, int position) {
    // Positions count from 1, and lower ones are taken as 1. With 3 a line, position 5 is index 4:
    // the second cell of the second line.
    const int perLine = std::max(view.ConstrainCout, 1), index = std::max(position, 1) - 1;
    const int along = index % perLine, line = index / perLine;
    const int column = view.Horizontal ? along : line, row = view.Horizontal ? line : along;
    const int columns = view.Horizontal ? perLine : line + 1, rows = view.Horizontal ? line + 1 : perLine;

    const auto start = [](int number, float size, float gap) { return static_cast<float>(number) * (size + gap); };
    const auto length = [&](int count, float size, float gap) { return start(count, size, gap) - gap; };
    return {{view.paddingleft + start(column, cell.x, view.spacing.x) + cell.x / 2,
             -(view.paddingtop + start(row, cell.y, view.spacing.y) + cell.y / 2)},
            {view.paddingleft + view.paddingright + length(columns, cell.x, view.spacing.x),
             view.paddingtop + view.paddingbottom + length(rows, cell.y, view.spacing.y)}};
}

void hangFromCorner(engine::Node& node, engine::Vec2 pivot) {
    engine::Node::Frame frame = node.frame();
    // Once both anchors meet in one point, sizeDelta is the whole size, so the node keeps its
    // present one.
    frame.sizeDelta = node.size();
    frame.anchorMin = frame.anchorMax = {0, 1};
    frame.pivot = pivot;
    node.setFrame(frame);
}
