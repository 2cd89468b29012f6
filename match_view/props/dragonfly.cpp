/*
 * Shows a figure after one second, then puts a clip on the aimed tiles one after the other. Half a
 * second after each of these, the tile may get a further clip close by, picked at random.
 */
#include "engine/base/clock.h"
#include "match_view/props/eprops.h"

namespace Game {

void eProp_sprite::timeline(const prop_play& play) {
    after(1, [this] { show("spine", {0, 500}, "01"); });
    // The starts are spread over 2.5 seconds: 5 aims give a gap of .5, so they come at 1.5, 2,
    // 2.5, 3 and 3.5 seconds.
    each(play.aims.size(), 1.5f, 2.5f / static_cast<float>(play.aims.size()), [=, this](std::size_t i) {
        const engine::Vec2 at = pointOf(play.aims[i]);
        put("spine", at, "02a");
        after(.5f, [=, this] { flutter(at); });
    });
}

/// Some tiles get a second visitor.
void eProp_sprite::flutter(engine::Vec2 near) {
    constexpr const char* visits[] = {nullptr, nullptr, nullptr, "03", "04"};
    // Three of the five entries are null, and a null pick adds nothing.
    const char* visit = visits[engine::visualRandomInt(0, std::size(visits))];
    if (!visit) return;
    const engine::Vec2 aside{engine::visualRandom(-30, 30), engine::visualRandom(-30, 30)};
    grow(put("spine", near + aside, visit), {1.2f, 1.2f}, .2f, thereAndBack);
}

}  // namespace Game
