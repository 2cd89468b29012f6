/*
 * Sorts the changed tiles by whether they lie next to an aimed tile, then plays the same spread
 * over three groups, starting at 2, 3 and 4 seconds. On each tile a clip is followed by a coloured
 * picture, which swells and then gives way to the revealed tile of the board.
 */
#include <algorithm>
#include <cstdlib>

#include "match_view/props/eprops.h"

namespace Game {
namespace {

bool neighbours(cell a, cell b) {
    return std::abs(a.x - b.x) + std::abs(a.y - b.y) == 1;
}

}  // namespace

/// The colour spreads in three waves: over its own tiles, over one neighbour of each, and over the others.
void eProp_203::timeline(const prop_play& play) {
    std::vector<cell> sources = play.aims, first, second;
    for (const changed_star& change : play.changes) {
        // An aim serves one change only, since it is erased once matched. With a single aim at
        // (2,2) and changes at (2,3) and (3,2), the former joins the second wave and the latter
        // the third.
        const auto source = std::ranges::find_if(sources, [&](cell c) { return neighbours(c, change.at); });
        (source == sources.end() ? second : first).push_back(change.at);
        if (source != sources.end()) sources.erase(source);
    }
    show("spine", {0, 480}, "01");
    const std::string colour = "stars/" + std::to_string(slotOf(play.colour) + 1);
    after(2, [=, this] { spread(play.aims, colour); });
    after(3, [=, this] { spread(first, colour); });
    after(4, [=, this] { spread(second, colour); });
}

void eProp_203::spread(const std::vector<cell>& wave, const std::string& colour) {
    constexpr float Swelling = .2f;
    for (const cell at : wave) {
        put("spine", pointOf(at), "02");
        after(.5f, [=, this] {
            const Part picture = put(colour, pointOf(at));
            lower(picture);
            grow(picture, {1.2f, 1.2f}, Swelling, thereAndBack);
            after(Swelling, [=] {
                gPropMgr::Reveal(at);
                picture->setActive(false);
            });
        });
    }
}

}  // namespace Game
