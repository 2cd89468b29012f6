/*
 * Sets up a tile and changes its kind, keeping `fun` as the kind in force and `tempFun` as the
 * mark of a loan.
 */
#include "board/rules/game_star.h"

namespace Game {

// A lent kind overwrites the own one: own BfHorizontal with lent BkLightning stores BkLightning in
// both fields.
game_star::game_star(cell at, BlockKind colour, BlockFunct own, BlockFunct lent)
    : posX(at.x),
      posY(at.y),
      kind(colour),
      fun(lent > BfNormal    ? lent
          : own == BfUnknown ? BfNormal
                             : own),
      tempFun(lent == BfUnknown ? BfNormal : lent) {}

void game_star::ChangeFun(BlockFunct value) {
    SetFun2(value, BfNormal);
    tempFun = BfNormal;  // what a match has earned outlasts the turn
    isFirst = false;
    special_dList = {};
}

void game_star::SetFun2(BlockFunct own, BlockFunct second) {
    fun = own;
    fun2 = second;
}

void game_star::Reset() {
    isFirst = false;
    score = 1;
    destroy_list = {};
    special_dList = {};
}

}  // namespace Game
