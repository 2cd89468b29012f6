#include "localserver/match/robot.h"

namespace localserver {
namespace {

constexpr float sees_the_best = 0.7f;

}  // namespace

RobotAction chooseAction(const Game::board& board, const Game::hint_snapshot& seen, ny_Random& random) {
    const Game::hint hint = Game::find_hint(seen);
    if (hint.type != Game::hint_type::none && random.RandomValue() < sees_the_best) {
        if (hint.type == Game::hint_type::sk_hammer) return {hint.type, {hint.hammer.star, hint.hammer.star}};
        return {hint.type, {hint.move.star_1, hint.move.star_2}};
    }
    std::vector<Game::swap_move> moves = Game::possible_moves(board);
    random.RandomList(moves);
    return {Game::hint_type::move, moves.at(0)};
}

int thinkingTime(ny_Random& random) {
    return random.RangeInt(900, 3500);
}

}  // namespace localserver
