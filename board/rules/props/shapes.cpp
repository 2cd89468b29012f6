/// Props that clear a shape, whatever lies there.
#include <span>

#include "board/rules/props/choices.h"

namespace Game::props {
namespace {

// The cell itself and its four direct neighbours. Round the corner (0, 0) only three of the five
// are on the board.
constexpr cell _map[] = {{0, 0}, {-1, 0}, {1, 0}, {0, -1}, {0, 1}};
// All cells at most two steps away, thirteen in the open; round the corner (0, 0) six remain.
constexpr cell dMap[] = {{0, 2}, {-1, 1}, {0, 1},   {1, 1},  {-2, 0}, {-1, 0}, {0, 0},
                         {1, 0}, {2, 0},  {-1, -1}, {0, -1}, {1, -1}, {0, -2}};

/// Round a drawn cell, whose column is drawn first.
prop_play strike(PropsKind kind, std::span<const cell> shape, ny_Random& random) {
    const int x = random.indexBelow(board_size);
    const int y = random.indexBelow(board_size);
    prop_play play{.kind = kind, .aims = {{x, y}}};
    for (cell offset : shape) {
        const cell c = play.aims[0] + offset;
        if (c.on_board()) play.hit.add(c);
    }
    return play;
}

}  // namespace

prop_play bomb(const board&, ny_Random& random, cell) {
    return strike(PkBomb, _map, random);
}

prop_play rocket(const board&, ny_Random& random, cell) {
    return strike(PkRocket, dMap, random);
}

prop_play balloon(const board&, ny_Random& random, cell) {
    prop_play play{.kind = PkBalloon};
    // The list names every column, so it has to match the width of the board. The aims keep the
    // drawn order.
    for (int x : random.GetRandomInList<int>({0, 1, 2, 3, 4, 5, 6}, 3)) {
        play.aims.push_back({x, 0});
        play.hit |= cells::column(x);
    }
    return play;
}

prop_play laser(const board&, ny_Random&, cell picked) {
    // The picked cell lies in both the column and the row but counts once in the set: 7 + 7 - 1 =
    // 13 cells.
    return {.kind = PkLaser, .aims = {picked}, .hit = cells::column(picked.x) | cells::row(picked.y)};
}

/// The new tiles are drawn before anything moves.
prop_play duck(const board& board, ny_Random& random, cell) {
    prop_play play{.kind = PkDuck, .hit = cells::row(0)};
    // A special in the lowest row means no new tiles and no draws; the row is then hit like any
    // other set of cells.
    if (has_special(board, play.hit)) return play;
    // Once the lowest row is cleared, everything sinks by one and the new tiles come to rest in
    // the top row, which is tested for lines next.
    play.moved = cells::row(board_size - 1);
    for (cell c : play.moved) {
        // A throwaway tile, there only to draw a colour; one draw for each column, from the left.
        game_star star;
        star.RandomKind(random);
        play.row.push_back({c, star.kind, BfNormal});
    }
    return play;
}

}  // namespace Game::props
