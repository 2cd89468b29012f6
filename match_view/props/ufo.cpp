/*
 * Runs a prop that raises the tiles its play aims at, lets them sway one after another, and then
 * draws them into a single point, where they are switched off.
 */
#include <cmath>
#include <numbers>

#include "match_view/props/eprops.h"

namespace Game {

void eProp_ufo::timeline(const prop_play& play) {
    constexpr engine::Vec2 Hatch{0, 500};
    constexpr float Wobble = 20, WobbleSeconds = .5f, Flight = .3f;
    std::vector<Part> tiles;
    for (const cell at : play.aims)
        if (const Part tile = raise(at)) tiles.push_back(tile);
    show("spine", {0, 400}, "UFO")->setSiblingIndex(sceneObject->children().size());
    // Each wave takes half a second, however many there are.
    const float gap = .5f / static_cast<float>(tiles.size());
    each(tiles.size(), 1, gap, [=, this](std::size_t i) {
        const engine::Vec2 home = tiles[i]->localPosition();
        during(1, [=, tile = tiles[i]](float v) {
            // The sine is lifted to 0..1, so a tile sways by 0 to 20 to one side of home; two full
            // swings end at 10, where they began.
            const float swing = (std::sin(v / WobbleSeconds * 2 * std::numbers::pi_v<float>) + 1) / 2;
            tile->setLocalPosition(home + engine::Vec2{Wobble * swing, 0});
        });
    });
    each(tiles.size(), 2, gap, [=, this](std::size_t i) {
        const engine::Vec2 from = tiles[i]->localPosition();
        during(Flight, [=, tile = tiles[i]](float v) {
            // x hurries while y lags, so the path bends: at v = .5 a tile has gone about .71 of
            // the way in x and .29 in y.
            tile->setLocalPosition(from + (Hatch - from) * engine::Vec2{slowing(v), hastening(v)});
            // It stays aboard: the board is about to clear it.
            if (v == 1) tile->setActive(false);
        });
    });
}

}  // namespace Game
