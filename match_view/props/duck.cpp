/*
 * Shows one part at once and another a second later, whatever the play holds.
 */
#include "match_view/props/eprops.h"

namespace Game {

void eProp_duck::timeline(const prop_play&) {
    show("spine1", {0, 600}, "02");
    after(1, [this] { show("spine", {0, -300}, "01"); });
}

}  // namespace Game
