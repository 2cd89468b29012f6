/*
 * Leads a path from the middle of the left edge towards the middle of the right edge, through the
 * tiles of one colour. The colours present are shuffled once, and each is tried with two visiting
 * orders, one the mirror image of the other. A walk does all its work in its constructor and
 * leaves a path and a flag that tells whether it got stuck. The first walk that did not get stuck
 * becomes the play; the shuffle is the only draw.
 */
#include <algorithm>
#include <array>
#include <string_view>

#include "board/rules/props/choices.h"

namespace Game::props {
namespace {

constexpr cell start{0, 3}, goal{6, 3};

using visiting_order = std::array<cell, cell_count>;
// Only ranks the wanted tiles; the path between two of them may cross any free cell. Each cell of
// the board stands here once.
constexpr visiting_order _map3 = {{
    {0, 3}, {0, 4}, {0, 5}, {0, 6},                                          // up the left edge,
    {1, 6}, {2, 6}, {3, 6}, {1, 5}, {2, 5}, {3, 5}, {1, 4}, {2, 4}, {3, 4},  // down beside it,
    {1, 3}, {2, 3}, {3, 3}, {0, 2}, {0, 1}, {0, 0},                          //
    {1, 2}, {2, 2}, {3, 2}, {1, 1}, {2, 1}, {3, 1}, {1, 0}, {2, 0}, {3, 0},  //
    {6, 0}, {5, 0}, {4, 0}, {6, 1}, {5, 1}, {4, 1}, {6, 2}, {5, 2}, {4, 2},  // and through the right part
    {4, 3}, {4, 4}, {4, 5}, {4, 6}, {5, 3}, {5, 4}, {5, 5}, {5, 6},          //
    {6, 6}, {6, 5}, {6, 4}, {6, 3},                                          //
}};

constexpr visiting_order upside_down(visiting_order order) {
    // Mirrors the rows: (0, 4) becomes (0, 2), while row 3, with start and goal, stays in place.
    for (cell& c : order) c.y = board_size - 1 - c.y;
    return order;
}
constexpr visiting_order _map4 = upside_down(_map3);

constexpr cell step_of(char letter) {
    switch (letter) {
        case 'u':
            return {0, 1};
        case 'd':
            return {0, -1};
        case 'l':
            return {-1, 0};
        // Stands for 'r', and for any other letter.
        default:
            return {1, 0};
    }
}

/// The directions to try, the best first.
std::string_view directions(cell from, cell to) {
    // The two cells must differ. The direction left out of each string is one that leads away from
    // the target. From (2, 5) to (4, 4), for example, the order is right, down, up.
    if (to.y == from.y) return to.x > from.x ? "rdu" : "ldu";
    if (to.x == from.x) return to.y < from.y ? "dlr" : "ulr";
    if (to.x < from.x) return to.y < from.y ? "ldr" : "lur";
    if (to.y < from.y) return to.y >= 4 ? "rdu" : "dru";
    return to.y >= 3 ? "urd" : "rud";
}

void print_list(const std::vector<cell>& path) {
    if (!ny_Random::log) return;
    std::string line;
    for (cell c : path) line += std::to_string(c.x) + "," + std::to_string(c.y) + " >> ";
    ny_Random::log(line);
}

/// One try to lead the snake through all tiles of a colour without entering a cell twice.
class walk {
  public:
    walk(const board& board, BlockKind colour, const visiting_order& order) {
        std::vector<cell> wanted{start};
        // The goal is held back and appended last, whatever its colour, so that the tiles come
        // before it.
        std::ranges::copy_if(order, std::back_inserter(wanted),
                             [&](cell c) { return c != start && c != goal && board.GetStar(c)->kind == colour; });
        wanted.push_back(goal);
        print_list(wanted);
        cell at = start;
        for (cell to : wanted) {
            // Tiles that the path has crossed on its way to others are done already. The start
            // drops out here too, as it is never free.
            if (dead_end || !free_.has(to)) continue;
            go(at, to);
            if (!dead_end) at = to;
        }
        // It has passed through the goal before: on to the edge from here.
        if (at != start && at.x < goal.x) go(at, {goal.x, at.y});
    }

    std::vector<cell> path = {start};
    bool dead_end = false;

  private:
    // Takes the best free step each time and never goes back on one. Every step uses up a free
    // cell, so the loop must end. On a dead end the steps made so far stay in the path.
    void go(cell from, cell to) {
        while (from != to) {
            const std::string_view ways = directions(from, to);
            const auto way = std::ranges::find_if(ways, [&](char letter) { return free_.has(from + step_of(letter)); });
            if (way == ways.end()) {
                dead_end = true;
                return;
            }
            from = from + step_of(*way);
            free_.remove(from);
            path.push_back(from);
        }
    }

    cells free_ = cells::all() - cells{start};
};

}  // namespace

/// Through the first colour, in a drawn order, whose tiles can all be reached; otherwise as far as the last try came.
prop_play snake(const board& board, ny_Random& random, cell) {
    std::vector<BlockKind> colours;
    // A fixed order before the shuffle, so that equal draws give equal results.
    for (BlockKind kind : {BkRed, BkYellow, BkBlue, BkGreen, BkOrange, BkPurple}) {
        if (!stars_of(board, kind).empty()) colours.push_back(kind);
    }
    random.RandomList(colours);
    prop_play play{.kind = PkSrSnake};
    for (BlockKind colour : colours) {
        for (const visiting_order& order : {_map3, _map4}) {
            walk tried(board, colour, order);
            // Each try overwrites the one before, which leaves the last one in place if all fail.
            play.colour = colour;
            play.aims = std::move(tried.path);
            play.hit = set_of(play.aims);
            if (!tried.dead_end) return play;
        }
    }
    if (ny_Random::log) ny_Random::log("计算错误 !!!!");
    return play;
}

}  // namespace Game::props
