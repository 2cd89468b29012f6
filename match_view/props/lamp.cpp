#include "match_view/props/eprops.h"

namespace Game {

void eProp_207_deng::timeline(const prop_play&) {
    show("spine", {0, 500}, "01");
    // The moves that it gives light up in front of it.
    raise(*moves);
}

}  // namespace Game
