#include "core/content/content_ids.h"
#include "core/content/data_manager.h"
#include "match_view/props/eprops.h"

namespace Game {

void eProp_rocket::timeline(const prop_play& play) {
    show("spine1", {0, 500}, "01");
    // It needs half a second to strike.
    after(1.5f, [=, this] { show("spine2", pointOf(play.aims.at(0)), "02"); });
    after(2, [this] {
        DataManager::PlaySound(18_sound, -1);
        shake();
    });
}

}  // namespace Game
