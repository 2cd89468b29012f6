#include <cmath>
#include <numbers>

#include "core/content/content_ids.h"
#include "match_view/props/eprops.h"

namespace Game {

void eProp_lightning::timeline(const prop_play& play) {
    show("spine", {0, 300}, "animation");
    after(1, [=, this] {
        // All tiles lie above all flashes.
        for (const cell at : play.aims) put("lightning_1", pointOf(at));
        for (const cell at : play.aims)
            if (const Part tile = raise(at)) tile->setScale(1.1f);
    });
    after(2, [=, this] {
        hum(16_sound, 2);
        for (std::size_t i = 0; i < play.aims.size(); ++i)
            for (std::size_t j = i + 1; j < play.aims.size(); ++j) strike(play.aims[i], play.aims[j]);
    });
}

/// A bolt between two tiles of a row or a column that have others between them.
void eProp_lightning::strike(cell from, cell to) {
    constexpr float BoltLength = 660;
    const int columns = std::abs(to.x - from.x), rows = std::abs(to.y - from.y);
    if (columns * rows != 0 || columns + rows < 2) return;
    const engine::Vec2 way = pointOf(to) - pointOf(from);
    const Part bolt = put("lightning_2", pointOf(from));
    lower(bolt);
    bolt->setScale({way.length() / BoltLength, 1});
    bolt->setTurn(std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float>);
    eProp::play(bolt->at("spine"), "02");
}

}  // namespace Game
