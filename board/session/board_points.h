#pragma once

#include "board/rules/cells.h"

/// Where the board lies. In design units: the screen is 750 wide, its origin at the lower left, y upward.
namespace Game {

constexpr int cell_size = 104;

struct board_point {
    float x = 0, y = 0;
    bool operator==(const board_point&) const = default;
};

/// A cell's centre, seen from the board's root. Rows above the board go on upward.
constexpr board_point posToPoint(cell c) {
    return {static_cast<float>(c.x * cell_size - 312), static_cast<float>(c.y * cell_size - 315)};
}

/// Truncates toward zero: a finger may miss the board by almost a cell at its left and lower edge.
constexpr cell pointToPos(board_point point) {
    return {static_cast<int>(point.x / cell_size), static_cast<int>(point.y / cell_size)};
}

/// The cell under a finger on the board, whose root lies `root_y` above the middle of the screen.
constexpr cell touched_cell(board_point finger, float screen_height, float root_y) {
    return pointToPos({finger.x, finger.y - screen_height / 2 - root_y + 375});
}

}  // namespace Game
