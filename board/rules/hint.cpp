/*
 * Scores the swaps and the tiles of a copied board and picks one hint from them. Each tile gets
 * four move values, one per direction; GetBestMove adds the two values of a neighbouring pair,
 * since a swap moves both tiles, and GetBestHammer rates tiles one by one. find_hint then weighs
 * the two against fixed thresholds and what the player may use. Nothing here changes the finished
 * snapshot, so a move is judged with the tile still in its old cell.
 */
#include "board/rules/hint.h"

namespace Game {
namespace {

using star = hint_snapshot::star;

constexpr cell nowhere{0, 0};
constexpr int good_move = 5;    // worth showing before anything else but the prop
constexpr int good_hammer = 4;  // worth the hammer
constexpr int long_line_bonus = 3;

/// A special is worth less when its blast runs along the line that sets it off.
int get_star_score(const star& moved, cell line) {
    // A lent kind counts before the tile's own. Only whether x and y are zero matters in `line`:
    // lines both ways at once have both set, and {0, 0} stands for no line.
    switch (moved.tempFun > BfNormal ? moved.tempFun : moved.fun) {
        case BfHorizontal:
            return line.x != 0 ? 3 : 5;
        case BkVertical:
            return line.x != 0 ? 5 : 3;
        case BkSuperBomb:
            return line.x != 0 && line.y != 0 ? 8 : 10;
        case BkLightning:
            return 10;
        default:
            return 1;
    }
}

struct run_score {
    int length = 0;
    int score = 0;
};

/// The tiles of one colour from `from` on, that cell not counted.
run_score get_Score(const hint_snapshot& board, cell from, BlockKind kind, cell direction, cell line) {
    run_score run;
    // Ends at the board's edge too, because at() gives null there.
    for (cell c = from + direction;; c = c + direction) {
        const star* next = board.at(c);
        if (!next || next->kind != kind) return run;
        ++run.length;
        run.score += get_star_score(*next, line);
    }
}

/// The value of moving one tile by one cell, 0 when that completes nothing.
int get_dir_score(const hint_snapshot& board, cell from, cell step) {
    const star* moved = board.at(from);
    const star* neighbour = board.at(from + step);
    if (!moved || !neighbour || moved->kind == neighbour->kind) return 0;
    if (moved->fun > BfNormal && neighbour->fun > BfNormal) {
        return get_star_score(*moved, nowhere) + get_star_score(*neighbour, nowhere);
    }
    const cell across = step.x != 0 ? cell{0, 1} : cell{1, 0};
    // All three runs start at the target cell and lead away from `from`, so the tile cannot count
    // itself.
    const run_score ahead = get_Score(board, from + step, moved->kind, step, step);
    const run_score one_side = get_Score(board, from + step, moved->kind, across, across);
    const run_score other_side = get_Score(board, from + step, moved->kind, {-across.x, -across.y}, across);

    int length = 0, score = 0;
    cell lines = nowhere;
    const auto add = [&](int run_length, int run_value, cell line) {
        // Fewer than two neighbours make no line with the moved tile, so their value is dropped.
        if (run_length < 2) return;
        length += run_length;
        score += run_value;
        lines = lines + line;
    };
    add(ahead.length, ahead.score, step);
    add(one_side.length + other_side.length, one_side.score + other_side.score, across);
    if (length == 0) return 0;
    // Two plain tiles ahead give 2 + 1 = 3 and no bonus. Two on one side and one on the other give
    // 3 + 3 + 1 = 7, which passes good_move.
    if (length >= 3) score += long_line_bonus;
    return score + get_star_score(*moved, lines) + (moved->kind == board.own_kind ? 1 : 0);
}

/// A pair of neighbours: what each one's move towards the other is worth, the middle one's first. That is the one to
/// drag when its own move is worth something.
void compare(cell middle, int own, cell other, int others, tips_move& best) {
    // On a tie the pair found first stays, and a total of 0 never replaces the empty result.
    if (own + others <= best.Score) return;
    best = own >= 1 ? tips_move{middle, other, own + others} : tips_move{other, middle, own + others};
}

}  // namespace

const star* hint_snapshot::at(cell c) const {
    return c.on_board() && stars[c.index()].present ? &stars[c.index()] : nullptr;
}

hint_snapshot take_snapshot(const board& board) {
    hint_snapshot snapshot;
    for (cell c : cells::all()) {
        if (const star_ref& star = board.GetStar(c)) {
            snapshot.stars[c.index()] = {true, star->kind, star->fun, star->tempFun};
        }
    }
    return snapshot;
}

tips_data get_one_tips_data(const hint_snapshot& board, cell c) {
    return {.posX = c.x,
            .posY = c.y,
            .lScore = get_dir_score(board, c, {-1, 0}),
            .rScore = get_dir_score(board, c, {1, 0}),
            .uScore = get_dir_score(board, c, {0, 1}),
            .dScore = get_dir_score(board, c, {0, -1})};
}

tips_grid get_all_tips_data(const hint_snapshot& board) {
    tips_grid all;
    for (cell c : cells::all()) all[c] = get_one_tips_data(board, c);
    return all;
}

tips_move GetBestMove(const hint_snapshot& board) {
    tips_move best;
    if (board.busy) return best;
    const tips_grid all = get_all_tips_data(board);
    // Odd columns with both their neighbours cover each horizontal pair once: 1 with 0 and 2, 3
    // with 2 and 4, 5 with 4 and 6. The rows below work alike.
    for (int x = 1; x < board_size; x += 2) {
        for (int y = 0; y < board_size; ++y) {
            compare({x, y}, all[x][y].lScore, {x - 1, y}, all[x - 1][y].rScore, best);
            compare({x, y}, all[x][y].rScore, {x + 1, y}, all[x + 1][y].lScore, best);
        }
    }
    for (int x = 0; x < board_size; ++x) {
        for (int y = 1; y < board_size; y += 2) {
            compare({x, y}, all[x][y].uScore, {x, y + 1}, all[x][y + 1].dScore, best);
            compare({x, y}, all[x][y].dScore, {x, y - 1}, all[x][y - 1].uScore, best);
        }
    }
    return best;
}

tips_hammer GetBestHammer(const hint_snapshot& board) {
    tips_hammer best;
    if (!board.can_use_hammer) return best;
    for (cell c : cells::all()) {
        const star* star = board.at(c);
        if (!star) continue;
        const int score = get_star_score(*star, nowhere);
        if (score > best.Score) best = {c, score};
    }
    return best;
}

hint find_hint(const hint_snapshot& board) {
    // The prop wins without a search; move and hammer stay empty.
    if (board.can_use_prop) return {hint_type::prop, {}, {}};
    hint found{hint_type::none, GetBestMove(board), GetBestHammer(board)};
    if (found.move.Score >= good_move) {
        found.type = hint_type::move;
    } else if (found.hammer.Score >= good_hammer) {
        found.type = hint_type::sk_hammer;
    } else if (board.can_use_refresh) {
        found.type = hint_type::sk_refresh;
    } else if (found.move.Score > 0) {
        // A weak move, worth 1 to 4, is offered only when neither the hammer nor a refresh is.
        found.type = hint_type::move;
    }
    return found;
}

}  // namespace Game
