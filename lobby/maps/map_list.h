#pragma once

#include "progress/map_part.h"
#include "ui/lists/scroll_view_multi.h"

/// A map on its washing line: how much of it is there, and whether a piece waits to be put in.
class MapItem final : public BaseItem {
  public:
    void Awake() override;
    /// A place for a map that is still to come when it is none.
    void show(const MapPart::Map& map);
    int map() const { return map_; }

  private:
    int map_ = 0;
};

/// All maps of the player, as their own screen and his profile show them. A tap opens the map's puzzle.
class MapList {
  public:
    /// `root` holds the cells' pool and their template. After the maps come places for others.
    MapList(engine::Node& root, float paddingtop, int places);

    void LoadListView();
    /// One map, by its id.
    void mapChanged(const engine::Data& map) { refresh(static_cast<int>(map.integer().value_or(0))); }
    /// The map that the piece belongs to; all maps when it is none.
    void pieceChanged(const engine::Data& piece);

  private:
    /// 0 for all.
    void refresh(int map);

    ScrollView_Multi<MapItem> list_;
    int places_;
};
