#include "localserver/match/robot.h"

#include <algorithm>

#include "board/rules/props/prop_play.h"

namespace localserver {
namespace {

constexpr float sees_the_best = 0.7f;

/// One of the tiles on which a prop that picks one hits most.
Game::cell bestTarget(const Game::board& board, const Game::prop_row& prop, ny_Random& random) {
    std::vector<Game::cell> best;
    int most = 0;
    for (Game::cell c : Game::cells::all()) {
        ny_Random tried = random;
        const Game::prop_play play = prop.choose(board, tried, c);
        const int hits = (play.hit | play.moved).size();
        if (hits > most) best.clear();
        if (hits >= most) best.push_back(c);
        most = std::max(most, hits);
    }
    return random.elementOf(best);
}

}  // namespace

RobotAction chooseAction(const Game::board& board, const Game::hint_snapshot& seen, int prop, ny_Random& random) {
    const Game::hint hint = Game::find_hint(seen);
    if (hint.type != Game::hint_type::none && random.RandomValue() < sees_the_best) {
        if (hint.type == Game::hint_type::prop) {
            const Game::prop_row* row = Game::find_prop(prop);
            return {hint.type, {.from = row && row->picks ? bestTarget(board, *row, random) : Game::cell(), .to = {}}};
        }
        if (hint.type == Game::hint_type::sk_hammer) return {hint.type, {hint.hammer.star, hint.hammer.star}};
        return {hint.type, {hint.move.star_1, hint.move.star_2}};
    }
    std::vector<Game::swap_move> moves = Game::possible_moves(board);
    random.RandomList(moves);
    return {Game::hint_type::move, moves.at(0)};
}

int thinkingTime(ny_Random& random) {
    return random.RangeInt(500, 1500);
}

}  // namespace localserver
