#pragma once

#include <cstdint>
#include <memory>

#include "board/rules/cells.h"
#include "core/random/ny_random.h"

namespace Game {

/// Numbered as in the messages, so that a cast converts either way.
enum BlockKind : std::int32_t { BkUnknown, BkRed, BkYellow, BkBlue, BkGreen, BkOrange, BkPurple };
enum BlockFunct : std::int32_t { BfUnknown, BfNormal, BfHorizontal, BkVertical, BkSuperBomb, BkLightning };

/// All that tells one tile from another, whose cells aside: two tiles of one face are interchangeable.
struct star_face {
    BlockFunct fun = BfNormal;
    BlockFunct tempFun = BfNormal;
    BlockKind kind = BkUnknown;
    auto operator<=>(const star_face&) const = default;
};

/// What a tile asks of its picture, which knows its tile. A server's tiles have none.
class star_view {
  public:
    virtual ~star_view() = default;
    virtual void OnCreate() = 0;
    virtual void SetToPos() = 0;
    /// Falls to the tile's row from `from_row` within `time` seconds, the start delay not counted.
    virtual void MoveToY(int from_row, float time) = 0;
    virtual void MoveToPos(float delay) = 0;
    virtual void play_touch(float delay) = 0;
};

class game_star {
  public:
    game_star() = default;
    /// An unset kind reads as a plain tile; a temporary kind takes the place of the tile's own.
    game_star(cell at, BlockKind kind, BlockFunct fun = BfNormal, BlockFunct tempFun = BfNormal);
    /// A copy is a record of what the tile was: it has no picture and no part in a running step.
    game_star(const game_star& star) : game_star(star.pos(), star.kind, star.fun, star.tempFun) {}
    game_star& operator=(const game_star&) = delete;

    cell pos() const { return {posX, posY}; }
    void set_pos(cell at) {
        posX = at.x;
        posY = at.y;
    }
    /// One draw.
    void RandomKind(ny_Random& random) { kind = static_cast<BlockKind>(BkRed + random.indexBelow(BkPurple)); }
    bool special() const { return fun > BfNormal; }
    star_face face() const { return {fun, tempFun, kind}; }

    void ChangeFun(BlockFunct value);
    void SetFun2(BlockFunct own, BlockFunct second);
    void Reset();

    void OnCreate() {
        if (go) go->OnCreate();
    }
    void SetToPos() {
        if (go) go->SetToPos();
    }
    void MoveToPos(float delay) {
        if (go) go->MoveToPos(delay);
    }
    void play_touch(float delay) {
        if (go) go->play_touch(delay);
    }

    int posX = 0;
    int posY = 0;  // 7 and above while the tile waits over the board
    BlockKind kind = BkUnknown;
    BlockFunct fun = BfNormal;
    BlockFunct fun2 = BfNormal;     // the second kind of two specials that fire together
    BlockFunct tempFun = BfNormal;  // given by a prop until the next turn
    int score = 1;
    bool isFirst = false;  // cleared by the match itself, not only by a blast

    cells destroy_list;   // the runs of its colour that the match test found beside it
    cells special_dList;  // what it hit as a special; a tile that has hit anything fires no more in this step
    cells light_dList;    // where its lightning struck

    std::shared_ptr<star_view> go;
};

/// Tiles are told apart by identity: two equal tiles are still two.
using star_ref = std::shared_ptr<game_star>;

}  // namespace Game
