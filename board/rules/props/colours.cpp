/// Props that take or give colours.
#include <algorithm>

#include "board/rules/props/choices.h"

namespace Game::props {
namespace {

constexpr BlockKind paints[] = {BkBlue, BkGreen, BkOrange, BkPurple};
constexpr int painted = 6;
constexpr int beamed_colours = 2;
constexpr cell neighbours[] = {{0, 1}, {0, -1}, {-1, 0}, {1, 0}};

// Only records the change; the board stays as it is until the play is applied. The colour must be
// set in the play beforehand. The copied face keeps fun and tempFun, so a special stays special,
// and the cell joins `moved` so that the cascade tests it for new lines.
void repaint(prop_play& play, const board& board, cell c) {
    star_face face = board.GetStar(c)->face();
    face.kind = play.colour;
    play.changes.push_back({c, face});
    play.moved.add(c);
}

/// In the order in which the walk over the board meets them first.
std::vector<BlockKind> colours_of(const board& board, const std::vector<cell>& among) {
    std::vector<BlockKind> kinds;
    for (cell c : among) {
        const BlockKind kind = board.GetStar(c)->kind;
        if (std::ranges::find(kinds, kind) == kinds.end()) kinds.push_back(kind);
    }
    return kinds;
}

void print(const std::vector<BlockKind>& kinds) {
    if (!ny_Random::log) return;
    std::string line;
    for (BlockKind kind : kinds) line += std::to_string(kind) + ",";
    ny_Random::log(line);
}

}  // namespace

prop_play paint(const board& board, ny_Random& random, cell) {
    prop_play play{.kind = PkPaint, .colour = random.elementOf(paints)};
    // The colour is drawn before this list is built, because tiles that already have it are left
    // out; so each repainted tile really changes.
    const auto others = where(board, [&](const game_star& star) { return star.kind != play.colour; });
    for (cell c : random.GetRandomInList(others, painted)) repaint(play, board, c);
    return play;
}

prop_play magician(const board& board, ny_Random& random, cell picked) {
    const BlockKind touched = board.GetStar(picked)->kind;
    std::vector<BlockKind> others = {BkRed, BkYellow, BkBlue, BkGreen, BkOrange, BkPurple};
    // With the touched colour gone from the list, the drawn one cannot equal it: a touched blue
    // leaves five to draw from.
    std::erase(others, touched);
    prop_play play{.kind = PkSrMagician, .colour = random.elementOf(others)};
    for (cell c : stars_of(board, touched)) repaint(play, board, c);
    return play;
}

/// All tiles of the colour are spent before any neighbour is looked at.
prop_play emperor(const board& board, ny_Random& random, cell) {
    const std::vector<BlockKind> kinds = colours_of(
        board, where(board, [](const game_star& star) { return star.kind != BkRed && star.kind != BkYellow; }));
    // With nothing but red and yellow on the board there is no colour to choose, and the play goes
    // out without a draw, an aim or a change.
    if (kinds.empty()) return {.kind = PkSrEmperor};
    const BlockKind chosen = random.elementOf(kinds);
    prop_play play{.kind = PkSrEmperor, .aims = stars_of(board, chosen), .colour = chosen};
    // Specials and tiles of the chosen colour are never repainted.
    cells free = set_of(plain_stars(board)) - set_of(play.aims);
    for (cell star : play.aims) {
        // One or two neighbours, drawn even for a tile that has none free: leaving the draw out
        // would shift all later ones.
        int wanted = 1 + random.indexBelow(2);
        for (cell step : neighbours) {
            const cell c = star + step;
            if (wanted == 0 || !free.has(c)) continue;
            // A neighbour shared by two tiles is repainted for the first of them only.
            free.remove(c);
            repaint(play, board, c);
            --wanted;
        }
    }
    return play;
}

/// Between two tiles of the colour in one column or row, everything is struck.
prop_play lightning(const board& board, ny_Random&, cell picked) {
    prop_play play{.kind = PkSrLightning, .aims = stars_of(board, board.GetStar(picked)->kind)};
    play.hit = set_of(play.aims);
    // Each pair comes up in both orders, but the loop runs only from the smaller coordinate. Tiles
    // at (2, 1) and (2, 4) add rows 1 to 3 of that column; row 4 is in the set already, being an
    // aim itself.
    for (cell a : play.aims) {
        for (cell b : play.aims) {
            if (a.x == b.x) {
                for (int y = a.y; y < b.y; ++y) play.hit.add({a.x, y});
            } else if (a.y == b.y) {
                for (int x = a.x; x < b.x; ++x) play.hit.add({x, a.y});
            }
        }
    }
    return play;
}

prop_play ufo(const board& board, ny_Random& random, cell) {
    const std::vector<cell> plain = plain_stars(board);
    const std::vector<BlockKind> kinds = colours_of(board, plain);
    print(kinds);
    random.Print("======== ufo前");
    const std::vector<BlockKind> taken = random.GetRandomInList(kinds, beamed_colours);
    random.Print("======== ufo后");
    prop_play play{.kind = PkSrUfo};
    for (BlockKind kind : taken) {
        // The aims are grouped by colour in drawn order, and follow the walk over the board within
        // a colour.
        std::ranges::copy_if(plain, std::back_inserter(play.aims),
                             [&](cell c) { return board.GetStar(c)->kind == kind; });
    }
    play.hit = set_of(play.aims);
    return play;
}

}  // namespace Game::props
