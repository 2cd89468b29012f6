/*
 * Shows a figure whose last clip is timed back from the hit, while the tiles of the swaps move,
 * one pair every half second.
 */
#include "board/session/game_part.h"
#include "match_view/props/eprops.h"

namespace Game {

void eProp_eagle::timeline(const prop_play& play) {
    constexpr float Comes = 1, Conducts = 4.4f, Leaving = .6f;
    const float leaves = time_of(play).hit - Leaving;
    after(Comes, [this] { show("spine", {0, 500}, "01"); });
    // With a hit at 4.5 seconds it leaves at 3.9, before 4.4, so the looping clip is left out.
    if (Conducts < leaves) after(Conducts, [this] { eProp::play(part("spine"), "02", true); });
    after(leaves, [this] { eProp::play(part("spine"), "03"); });
    each(play.swaps.size(), 4, .5f, [=](std::size_t i) {
        for (const cell at : {play.swaps[i].from, play.swaps[i].to}) GamePart::board.GetStar(at)->MoveToPos(0);
    });
}

}  // namespace Game
