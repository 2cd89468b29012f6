/*
 * Shows a part in the colour of the play, then splashes the changed tiles in turn and reveals each
 * when its clip ends.
 */
#include "match_view/props/eprops.h"

namespace Game {

void eProp_paint::timeline(const prop_play& play) {
    const std::string paint = "pool/" + std::to_string(slotOf(play.colour) + 1);
    after(.5f, [=, this] { show(paint, {0, 500}, "01"); });
    // Four changes give a gap of .5, so the splashes start at 2.5, 3, 3.5 and 4 seconds.
    each(play.changes.size(), 2.5f, 2.f / static_cast<float>(play.changes.size()), [=, this](std::size_t i) {
        const cell at = play.changes[i].at;
        // The splash covers the tile until it ends.
        const Part splash = put(paint, pointOf(at));
        after(eProp::play(splash, "02"), [at] { gPropMgr::Reveal(at); });
    });
}

}  // namespace Game
