/*
 * Points a ray from above at the first aimed tile, then a second later lights its column and row,
 * with a sound and a shake.
 */
#include "core/content/content_ids.h"
#include "match_view/props/eprops.h"

namespace Game {

void eProp_laser::timeline(const prop_play& play) {
    constexpr float Lamp = 500, RayLength = 600;
    const engine::Vec2 goal = pointOf(play.aims.at(0));
    show("spine", {goal.x, Lamp}, "1");
    after(.5f, [=, this] {
        // Stretches the ray to the distance: a goal at y 200 gives (500 - 200) / 600 = .5.
        show("sp_line", {goal.x, Lamp}, "2")->setScale({1, (Lamp - goal.y) / RayLength});
        show("sp_point", goal, "3");
    });
    after(1.5f, [=, this] {
        show("sp_v", {goal.x, 0}, "4", true);
        show("sp_h", {0, goal.y}, "5", true);
        hum(16_sound, 1.5f);
        shake();
    });
}

}  // namespace Game
