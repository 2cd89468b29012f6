/*
 * Finds a piece's place within its map and draws the map with that piece over it.
 */
#include "economy/owned/map_piece.h"

#include <algorithm>
#include <string>

#include "core/content/data_manager.h"
#include "ui/look/sprite_manager.h"

int puzzlePoint(int piece) {
    const auto row = DataManager::GetConfig<Config::data_15_1_mapfragment>(piece);
    const auto map = row ? DataManager::GetConfig<Config::data_15_map>(row->mapID) : nullptr;
    if (!map) return 0;
    const auto place = std::ranges::find(map->fragments, piece);
    // The index counts from 0, so 1 is added: for fragments 41, 42, 43 the piece 42 is at index 1
    // and gets place 2.
    return place == map->fragments.end() ? 0 : static_cast<int>(place - map->fragments.begin()) + 1;
}

void showMapPiece(int piece, engine::Image& map, engine::Node& pieces) {
    if (const auto row = DataManager::GetConfig<Config::data_15_1_mapfragment>(piece))
        SpriteManager::GetMap(row->mapID, map);
    // A piece that no map has gives "0", which hides all children unless one bears that name.
    const std::string place = std::to_string(puzzlePoint(piece));
    for (const auto& child : pieces.children()) child->setActive(child->name() == place);
}
