#include "localserver/match/robot.h"

#include <algorithm>

#include "board/rules/props/prop_play.h"

namespace localserver {
namespace {

struct Skill {
    float sees_best;  // in so many of his turns he does the best thing that he can
    int poorest_of;   // otherwise he takes the poorest of so many moves
};

/// By league. Who makes any move that he sees wins half of his matches in the first one, and one of ten in the last.
constexpr Skill skills[] = {{.05f, 3}, {.1f, 2}, {.2f, 2}, {.3f, 2}, {.4f, 2}, {.5f, 2}, {.7f, 1}};

/// Everybody knows what to do with a prop.
constexpr float uses_prop = .7f;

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

int worth(const Game::hint_snapshot& seen, const Game::swap_move& move) {
    const Game::tips_data tips = Game::get_one_tips_data(seen, move.from);
    if (move.to.x != move.from.x) return move.to.x < move.from.x ? tips.lScore : tips.rScore;
    return move.to.y < move.from.y ? tips.dScore : tips.uScore;
}

Game::swap_move poorestOf(int count, const Game::board& board, const Game::hint_snapshot& seen, ny_Random& random) {
    std::vector<Game::swap_move> moves = Game::possible_moves(board);
    random.RandomList(moves);
    if (moves.size() > static_cast<std::size_t>(count)) moves.resize(static_cast<std::size_t>(count));
    return *std::ranges::min_element(moves, {}, [&](const Game::swap_move& move) { return worth(seen, move); });
}

}  // namespace

RobotAction chooseAction(const Game::board& board, const Game::hint_snapshot& seen, int prop, int league,
                         ny_Random& random) {
    const Skill& skill = skills[std::clamp(league, 0, static_cast<int>(std::size(skills)) - 1)];
    const Game::hint hint = Game::find_hint(seen);
    const float notices = hint.type == Game::hint_type::prop ? uses_prop : skill.sees_best;
    if (hint.type == Game::hint_type::none || random.RandomValue() >= notices)
        return {Game::hint_type::move, poorestOf(skill.poorest_of, board, seen, random)};
    if (hint.type == Game::hint_type::prop) {
        const Game::prop_row* row = Game::find_prop(prop);
        return {hint.type, {.from = row && row->picks ? bestTarget(board, *row, random) : Game::cell(), .to = {}}};
    }
    if (hint.type == Game::hint_type::sk_hammer) return {hint.type, {hint.hammer.star, hint.hammer.star}};
    return {hint.type, {hint.move.star_1, hint.move.star_2}};
}

int thinkingTime(ny_Random& random) {
    return random.RangeInt(500, 1500);
}

}  // namespace localserver
