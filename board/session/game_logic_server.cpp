/*
 * Plays back a move that the server has already worked out, one `BlockMatchResult` after another.
 * `Init` sets whose move it is, `SetMove` may mark its tiles, and `Play` keeps the steps and
 * starts `play_one`. That shows the blasts and schedules `apply`, which changes the board, and
 * `play_finish`, which goes on to the next step or to `End`. Nothing is matched or scored by the
 * local rules here: what goes, what becomes special and what comes is read from the messages, and
 * the board must be in the state they assume.
 */
#include "board/session/game_logic_server.h"

#include <algorithm>

#include "board/rules/special.h"
#include "board/rules/timings.h"
#include "board/session/game_part.h"
#include "board/session/game_timer.h"
#include "board/session/print.h"
#include "board/session/rewards.h"
#include "board/session/seat.h"
#include "board/session/test_logic.h"
#include "core/hub/frame_hub.h"

using nyFramework::ny_update;

namespace Game {
namespace {

// Looks at the first function of each block only; a step without specials gives 0.
float blast_time(const block_list& blocks) {
    float longest = 0;
    for (const VexMatch3::BlockInfo& block : blocks) {
        longest = std::max(longest, effect_time(static_cast<BlockFunct>(block.block_finct())));
    }
    return longest;
}

// Tests the three places a tile can have in a line of three, across and upright. A tile at x 3 is
// in line with 1 and 2, with 4 and 5, or with 2 and 4. A missing neighbour counts as no match.
bool in_line(const game_star& star) {
    constexpr cell lines[][2] = {{{-1, 0}, {-2, 0}}, {{1, 0}, {2, 0}},  {{0, 1}, {0, 2}},
                                 {{0, -1}, {0, -2}}, {{0, -1}, {0, 1}}, {{1, 0}, {-1, 0}}};
    return std::ranges::any_of(lines, [&](const auto& line) {
        return std::ranges::all_of(line, [&](cell offset) {
            const star_ref& other = GamePart::board.GetStar(star.pos() + offset);
            return other && other->kind == star.kind;
        });
    });
}

}  // namespace

// The score and the extra move count per move, so both start anew here.
void game_logic_server::Init(const VexMatch3::PlayerInfo& player, Game::play_type type) {
    play_player = player.usr_basic_info().uid();
    play_type = type;
    pKind = GamePart::UserKind(play_player);
    isAddTurn = false;
    addScore = 0;
}

// Marks tiles that blast without the chained delay even if they stand in no line, as when two
// specials are swapped. Must come before `Play`, whose first step reads the mark.
void game_logic_server::SetMove(std::initializer_list<cell> list) {
    for (cell c : list) {
        if (const star_ref& star = GamePart::board.GetStar(c)) star->isFirst = true;
    }
}

void game_logic_server::Play(const result_list& result, std::function<void()> finish) {
    for (const VexMatch3::BlockMatchResult& step : result) {
        // The clock is held for the whole cascade in advance. A lightning step followed by a plain
        // one asks for 1.8 and then 0.8 seconds.
        game_timer::pause(timing::shown_step_pause + blast_time(step.clear_black()));
    }
    test_logic::is_checking = !result.empty();
    if (result.empty()) {
        // An empty result finishes at once, without the report of a move's end that `End` makes.
        if (finish) finish();
        return;
    }
    finish_ = std::move(finish);
    GamePart_Print::S77(GamePart::board, "消除开始");
    // A copy is kept, because the steps are played long after this call has returned.
    play_result = result;
    play_index = 0;
    play_one();
}

void game_logic_server::play_one() {
    const VexMatch3::BlockMatchResult& step = play_result.at(play_index);
    // The marks must be set while the tiles still stand in their lines, and before `playEffects`
    // reads them.
    for (cell c : cells_of(step.clear_black()) | cells_of(step.special_black())) {
        const star_ref& star = GamePart::board.GetStar(c);
        if (star && in_line(*star)) star->isFirst = true;
    }
    float delay = playEffects(step);
    // `isAddTurn` is set when the first special of a normal move is applied, so later ones bring
    // no second banner. Props leave it unset, so each of their steps with a special waits at least
    // 0.5 seconds.
    const bool makes_special = !isAddTurn && step.special_black_size() > 0;
    if (makes_special) delay = std::max(delay, banner_time);
    // A prop's special takes as long, but earns no move.
    if (makes_special && play_type == play_type::normal) {
        GamePart::view()->PlayExtraMove(cell_of(step.special_black(0)));
    } else if (play_index > 0) {
        GamePart::view()->PlayCheer(play_index);
    }
    // The step is captured by value, so the delayed call does not depend on `play_result`.
    ny_update::doLater(
        ins, [step] { apply(step); }, delay);
    // The next step follows 0.7 seconds after this one is applied; it does not wait for word that
    // the tiles have landed.
    ny_update::doLater(ins, play_finish, delay + timing::shown_step);
}

/// Each tile goes as what the server says it was.
float game_logic_server::playEffects(const VexMatch3::BlockMatchResult& step) {
    std::vector<taken_star> blasts;
    float time = 0;
    const auto add = [&](const game_star& star) {
        time = std::max(time, effect_time(star));
        if (star.special()) blasts.push_back({star.pos(), star.kind, star.fun, star.fun2, star.light_dList});
    };
    for (const VexMatch3::BlockInfo& block : step.clear_black()) {
        const star_ref& star = GamePart::board.GetStar(cell_of(block));
        if (!star) continue;
        // The server's word replaces the local functions, so the right blast is shown even where
        // the two differ.
        star->SetFun2(static_cast<BlockFunct>(block.block_finct()),
                      static_cast<BlockFunct>(block.second_block_finct()));
        star->light_dList = cells_of(block.pre_destroy_block_list());
        add(*star);
    }
    // Here the block's function is what the tile becomes, which `logic_sBlock` sets later. What
    // goes off now is the tile's present function, so that is left alone.
    for (const VexMatch3::BlockInfo& block : step.special_black()) {
        const star_ref& star = GamePart::board.GetStar(cell_of(block));
        if (!star) continue;
        if (block.pre_destroy_block_list_size() > 0) star->light_dList = cells_of(block.pre_destroy_block_list());
        add(*star);
    }
    // A second pass, because all blasts are given the time of the longest. A row blast beside a
    // lightning gets 1 second as well.
    for (const taken_star& star : blasts) {
        const bool first = GamePart::board.GetStar(star.at)->isFirst;
        GamePart::view()->PlaySpecial(star, first ? 0 : timing::chained_blast, time);
    }
    return time;
}

void game_logic_server::apply(const VexMatch3::BlockMatchResult& step) {
    // The pictures go first, while the old tiles are still on the board. New tiles must be queued
    // before the fall at the end, which takes them from the queues.
    effect_csBlock(step);
    std::ranges::for_each(step.clear_black(), logic_cBlock);
    std::ranges::for_each(step.special_black(), logic_sBlock);
    std::ranges::for_each(step.new_black(), logic_nBlock);
    GamePart::LOGIC.check_empty(cells::all());
}

void game_logic_server::play_finish() {
    // Counts up before comparing: with two steps, index 1 plays the second and index 2 ends the
    // move.
    if (++play_index < play_result.size()) {
        play_one();
    } else {
        End();
    }
}

void game_logic_server::effect_csBlock(const VexMatch3::BlockMatchResult& step) {
    const board& board = GamePart::board;
    const auto view = GamePart::view();
    const cells cleared = cells_of(step.clear_black());
    for (cell special : cells_of(step.special_black())) {
        std::vector<star_ref> region;
        // The region is found from the cleared neighbours of the same kind, so it has to be read
        // before `logic_cBlock` takes them off the board.
        for (cell c : get_nearby_samekind_in_list(board, special, cleared)) region.push_back(board.GetStar(c));
        if (const star_ref& star = board.GetStar(special)) view->PlayNewSpecial(*star, region);
    }
    for (cell c : cleared) {
        const star_ref& star = board.GetStar(c);
        // Tiles whose picture the view has taken over for a new special have none left and are
        // passed by.
        if (!star || !star->go) continue;
        view->PlayDestroy(*star);
        view->RecylceStar(*star);
    }
}

/// A point for every tile; energy for one of the player's own colour, unless a prop took it.
void game_logic_server::credit(const game_star& star) {
    if (play_type == play_type::normal && star.kind == pKind) rewards::energy(star, play_player);
    ++addScore;
    // The view is given the running total of the move, not the single point.
    if (const auto* player = GamePart::GetPlayerInfo(play_player)) GamePart::view()->SetAddScore(*player, addScore);
}

void game_logic_server::logic_cBlock(const VexMatch3::BlockInfo& block) {
    if (!GamePart::board.GetStar(cell_of(block))) return;
    // The board gives the tile up here; the returned reference keeps it alive until `credit` is
    // done.
    credit(*GamePart::board.take(cell_of(block)));
}

void game_logic_server::logic_sBlock(const VexMatch3::BlockInfo& block) {
    const star_ref& star = GamePart::board.GetStar(cell_of(block));
    if (!star) return;
    // The exchange lets only the first special of a normal move add a turn. For a prop the left
    // side fails first and the flag stays unset.
    if (play_type == play_type::normal && !std::exchange(isAddTurn, true)) seat::AddTurn(play_player);
    // A tile that becomes a special earns its point and energy like a cleared one, but keeps its
    // cell.
    credit(*star);
    star->ChangeFun(static_cast<BlockFunct>(block.block_finct()));
    star->light_dList = cells_of(block.pre_destroy_block_list());
    star->Reset();
    star->OnCreate();
}

void game_logic_server::logic_nBlock(const VexMatch3::BlockInfo& block) {
    const int column = block.pos_x();
    // A column from the message is checked before it serves as an index; blocks outside the board
    // are ignored. Within a column the order of the message is the order of falling, so the first
    // block ends up lowest.
    if (column >= 0 && column < board_size) GamePart::Stars_7xN[column].push_back(star_of(block));
}

void game_logic_server::End() {
    GamePart_Print::S77(GamePart::board, "消除结束");
    test_logic::is_checking = false;
    seat::EndMove(play_player, addScore);
    // Taken out before it runs, so the action may start another `Play` with its own finish.
    if (const auto finish = std::exchange(finish_, nullptr)) finish();
}

// Breaks a playback off: the pending calls are dropped and the finish action is not run.
void game_logic_server::Clear() {
    ny_update::ClearLater(ins);
    play_result.Clear();
    finish_ = nullptr;
    play_player = 0;
    play_index = 0;
}

}  // namespace Game
