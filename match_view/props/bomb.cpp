/*
 * Throws a bomb at the first aim, which must exist: after half a second it flies for .8 s, then
 * gives way to an explosion with sound and a shake.
 */
#include "core/content/content_ids.h"
#include "core/content/data_manager.h"
#include "match_view/props/eprops.h"

namespace Game {

void eProp_bomb::timeline(const prop_play& play) {
    constexpr float Start = 600, Top = 700, Flight = .8f;
    const engine::Vec2 goal = pointOf(play.aims.at(0));
    const Part bomb = show("Image", {0, Start});
    after(.5f, [=, this] {
        during(Flight, [=](float v) {
            // A throw: up with less and less speed, and down with more and more.
            const bool rises = v < .5f;
            const float height =
                rises ? Start + (Top - Start) * slowing(2 * v) : Top + (goal.y - Top) * hastening(2 * v - 1);
            bomb->setLocalPosition({goal.x * v, height});
            // Both branches give 1.3 at v = .5, so the size does not jump; it grows from 1 and
            // ends at .8.
            bomb->setScale(rises ? 1 + .6f * v : 1.8f - v);
        });
    });
    after(.5f + Flight, [=, this] {
        bomb->setActive(false);
        show("effect_explosive", goal, "01");
        DataManager::PlaySound(18_sound, -1);
        shake();
    });
}

}  // namespace Game
