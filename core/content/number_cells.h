#pragma once

#include "core/content/config_row.h"

/// Whoever edits a table may leave numbers out of a cell. These read as 0 then, so that such a cell costs a picture or
/// a price and never the way into the game.
namespace Config {

inline int numberIn(const Numbers& cell, std::size_t place) {
    return place < cell.size() ? cell[place] : 0;
}

inline int numberIn(const Lists& cell, std::size_t list, std::size_t place) {
    return list < cell.size() ? numberIn(cell[list], place) : 0;
}

}  // namespace Config
