#include "board/session/game_part.h"
#include "match_view/props/eprops.h"

namespace Game {

void eProp_eagle::timeline(const prop_play& play) {
    after(1, [this] { show("spine", {0, 500}, "01"); });
    each(play.swaps.size(), 4, .5f, [=](std::size_t i) {
        for (const cell at : {play.swaps[i].from, play.swaps[i].to}) GamePart::board.GetStar(at)->MoveToPos(0);
    });
}

}  // namespace Game
