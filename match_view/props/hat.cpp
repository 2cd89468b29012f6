/*
 * Sends a tile for each change out of one opening, .3 seconds apart, and reveals the board's own
 * tile when the flying one lands.
 */
#include "match_view/props/eprops.h"

namespace Game {

void eProp_hat::timeline(const prop_play& play) {
    constexpr engine::Vec2 Hat{0, 500}, Opening{70, 570};
    constexpr float Flight = .5f;
    after(1, [=, this] { show("spine", Hat, "01"); });
    each(play.changes.size(), 2.9f, .3f, [=, this](std::size_t i) {
        const auto& [at, face] = play.changes[i];
        const Part flying = tile(face, Opening);
        // x runs evenly while y follows slowing, which bends the flight into an arc.
        during(Flight, [=, goal = pointOf(at)](float v) {
            flying->setLocalPosition(Opening + (goal - Opening) * engine::Vec2{v, slowing(v)});
        });
        after(Flight, [=, at = at] {
            flying->setActive(false);
            reveal(at, 1.5f);
        });
    });
}

}  // namespace Game
