/*
 * Six seconds in, puts a clip on all changed tiles at once, and reveals them together .3 seconds
 * later.
 */
#include "match_view/props/eprops.h"

namespace Game {

void eProp_208_magician::timeline(const prop_play& play) {
    show("spine", {0, 350}, "shangggg");
    after(6, [=, this] {
        for (const changed_star& change : play.changes) put("point", pointOf(change.at), "xiaaa");
    });
    after(6.3f, [=] {
        for (const changed_star& change : play.changes) gPropMgr::Reveal(change.at);
    });
}

}  // namespace Game
