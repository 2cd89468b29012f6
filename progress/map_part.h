#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "core/hub/part_base.h"
#include "protocol/economy/props.pb.h"

/// The player's maps, each a puzzle whose pieces he wins and puts in.
class MapPart final : public PartBase {
  public:
    /// Shared with the screens: whoever holds a map sees its pieces change.
    using Map = std::shared_ptr<Props::GetUserMapItem>;

    static MapPart& ins();

    /// In the server's order.
    std::vector<Map> mapList;

    /// Asks until it is answered.
    void InitMap(std::function<void(bool)> finish);

    /// None when the player has no such map.
    Map GetMapItem(int id) const;
    /// All pieces are in their places.
    bool GetMapSate(int id) const;
    /// A piece that he has is not in its place yet.
    bool GetMapCanBind(int id) const;
    /// He has a piece, in its place or not.
    bool GetMapUnLock(int id) const;
    /// The same as GetMapCanBind, for any map.
    bool MapTraverseBind() const;
    /// He has the piece, and it is not in its place yet.
    static bool canBind(const Props::MapFragmentItem& piece);

    /// Puts a piece in its place.
    void UseMapFrament(int mapid, int id, std::function<void(bool)> finish);
    void PuzzleFull(int mapid, int puzzleid);

  private:
    MapPart() = default;
};
