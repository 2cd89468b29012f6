/// Props that lend special kinds until the next turn.
#include "board/rules/props/choices.h"

namespace Game::props {
namespace {

constexpr BlockFunct kinds[] = {BfHorizontal, BkVertical, BkSuperBomb, BkLightning};

BlockFunct draw_kind(ny_Random& random) {
    return random.elementOf(kinds);
}

// Keeps the tile's colour and sets both fun and tempFun. The board itself is not touched.
changed_star lend(const board& board, cell c, BlockFunct fun) {
    return {c, {.fun = fun, .tempFun = fun, .kind = board.GetStar(c)->kind}};
}

/// Three reels; two that agree give that kind once more, three give it twice more.
std::vector<BlockFunct> spin(ny_Random& random) {
    const BlockFunct r1 = draw_kind(random);
    const BlockFunct r2 = draw_kind(random);
    const BlockFunct r3 = draw_kind(random);
    std::vector<BlockFunct> result = {r1, r2, r3};
    // A pair in any position meets one of these two tests and makes four results; three of a kind
    // meet both and make five; three different ones stay at three.
    if (r1 == r2 || r1 == r3) result.push_back(r1);
    if (r2 == r3) result.push_back(r2);
    return result;
}

}  // namespace

prop_play hat(const board& board, ny_Random& random, cell) {
    prop_play play{.kind = PkMagicHat};
    const std::vector<cell> chosen = random.GetRandomInList(plain_stars(board), 3);
    // The third kind is drawn after the tiles, and even when fewer than three were found.
    const BlockFunct funs[] = {BfHorizontal, BkVertical, draw_kind(random)};
    // Bounded by the tiles, not the kinds, as a board may have too few plain ones.
    for (size_t i = 0; i < chosen.size(); ++i) play.changes.push_back(lend(board, chosen[i], funs[i]));
    return play;
}

prop_play captain_duck(const board& board, ny_Random& random, cell) {
    prop_play play{.kind = PkSrCaptainDuck};
    // The draws run in this order: the tiles, a kind for each of them, then the rows. A lent
    // special may lie in a row that is hit.
    for (cell c : random.GetRandomInList(plain_stars(board), 3)) {
        play.changes.push_back(lend(board, c, draw_kind(random)));
    }
    for (int y : random.GetRandomInList<int>({0, 1, 2, 3, 4, 5, 6}, 3)) {
        play.aims.push_back({0, y});
        play.hit |= cells::row(y);
    }
    return play;
}

prop_play slot_machine(const board& board, ny_Random& random, cell) {
    prop_play play{.kind = PkSrLaba};
    random.Print("拉霸计算前");
    // The reels come first, because the number of results, three to five, decides how many tiles
    // are drawn.
    const std::vector<BlockFunct> funs = spin(random);
    random.Print("拉霸计算中");
    const std::vector<cell> chosen = random.GetRandomInList(plain_stars(board), static_cast<int>(funs.size()));
    random.Print("拉霸计算后");
    for (size_t i = 0; i < chosen.size(); ++i) play.changes.push_back(lend(board, chosen[i], funs[i]));
    return play;
}

}  // namespace Game::props
