/*
 * Shows the captain, then a ufo at each changed cell, which is revealed shortly after, and ducks
 * at the end.
 */
#include "match_view/props/eprops.h"

namespace Game {

void eProp_duckCaptain::timeline(const prop_play& play) {
    show("sp_captain", {0, 350}, "Captain1");
    each(play.changes.size(), 2, .5f, [=, this](std::size_t i) {
        const cell at = play.changes[i].at;
        show("sp_ufo" + std::to_string(i + 1), pointOf(at), "Captain2");
        after(.8f, [=] { reveal(at, 1.2f); });
    });
    // The ducks share x = 300; only the height comes from the aim.
    after(5, [=, this] {
        for (std::size_t i = 0; i < play.aims.size(); ++i)
            show("sp_duck" + std::to_string(i + 1), {300, pointOf(play.aims[i]).y}, "Captain3");
    });
}

}  // namespace Game
