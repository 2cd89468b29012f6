#include <algorithm>

#include "board/rules/props/choices.h"

namespace Game::props {
namespace {

constexpr cell neighbours[] = {{0, 1}, {0, -1}, {-1, 0}, {1, 0}};
constexpr int fewest = 6, most = 10;  // tiles beside the touched one

}  // namespace

/// From tile to tile, in the order in which they are taken, until there are enough or nobody has a free neighbour.
prop_play dragonfly(const board&, ny_Random& random, cell picked) {
    prop_play play{.kind = PkDragonfly, .aims = {picked}};
    int left = fewest + random.indexBelow(most - fewest + 1);
    cells free = cells::all() - cells{picked};
    for (size_t i = 0; i < play.aims.size() && left > 0; ++i) {
        std::vector<cell> next;
        for (cell step : neighbours) {
            const cell c = play.aims[i] + step;
            if (free.has(c)) next.push_back(c);
        }
        random.RandomList(next);
        const int wanted = 1 + random.indexBelow(3);  // drawn for a tile without free neighbours as well
        next.resize(std::min({next.size(), static_cast<size_t>(wanted), static_cast<size_t>(left)}));
        left -= static_cast<int>(next.size());
        for (cell c : next) {
            free.remove(c);
            play.aims.push_back(c);
        }
    }
    play.hit = set_of(play.aims);
    return play;
}

}  // namespace Game::props
