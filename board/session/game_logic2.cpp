/*
 * Plays a move on the local board as a chain of delayed calls. `runDestroy` plans a step at once
 * and schedules `clearStep` and `fallStep`; when the tiles have landed, `check_move_end` either
 * runs the next step or ends the move. The plan, the result and the move's totals live in members
 * between these calls, so one move must end or be cleared before another begins. If the board no
 * longer fits the plan or a column gets no tile, the chain is broken off and the room is entered
 * anew.
 */
#include "board/session/game_logic2.h"

#include <fmt/format.h>

#include "board/rules/timings.h"
#include "board/session/game_part.h"
#include "board/session/game_timer.h"
#include "board/session/rewards.h"
#include "board/session/seat.h"
#include "board/session/test_logic.h"
#include "core/hub/frame_hub.h"
#include "core/tools/loger.h"

using nyFramework::ny_update;

namespace Game {
namespace {

/// What has been told waits over its column. On his own turn the player is ahead of the server and draws the rest.
/// New tiles get their pictures before they fall.
class new_tiles : public tile_source {
  public:
    star_ref next(int column) override {
        // A told tile goes before a drawn one, so the generator is touched only when the column's
        // queue has run dry.
        star_ref star = queued_.next(column);
        if (!star && own_) star = drawn_.next(column);
        if (star) GamePart::view()->CreateStar(*star);
        return star;
    }

  private:
    // Settled when the source is made, which happens anew for each fall. In a tutorial or on
    // another player's turn nothing is drawn, and an empty queue leaves the fall incomplete.
    bool own_ = GamePart::own_turn() && !GamePart::link().tutorial();
    queued_tiles queued_{GamePart::board};
    drawn_tiles drawn_{ny_Random::gameRandom};
};

}  // namespace

bool game_logic2::checking() {
    return test_logic::is_checking || GamePart_Result_destroy::isWaiting();
}

void game_logic2::Init() {
    constexpr int above = board_size + 1;
    for (cell c : cells::all()) {
        star_ref star = GamePart::board.take(c);
        if (!star) continue;
        GamePart::view()->CreateStar(*star);
        // Each tile starts 8 rows above its own cell: row 0 at 8, row 6 at 14. The whole board
        // thus begins out of its place and keeps its order as it comes down.
        star->posY = c.y + above;
        GamePart::board.MoveToY(std::move(star), c.y, c.y);
    }
}

// Drops the pending steps along with the finish action, which is not run.
void game_logic2::Clear() {
    test_logic::is_checking = false;
    ny_update::ClearLater(key);
    rewards::Clear();
    GamePart_Result_destroy::Clear();
    queue_destroy = queue_move = {};
    finish_ = nullptr;
}

void game_logic2::reset_logic(play_type type, std::function<void()> finish) {
    finish_ = std::move(finish);
    // The mover is kept for the whole move, so that later steps credit the same player even if the
    // turn passes on in the meantime.
    mover_ = GamePart::Round_Uid;
    move = {.play_type = type, .play_kind = GamePart::UserKind(mover_)};
}

// A hit replaces `queue_destroy` for the next `runDestroy`; without one the queue is left as it
// was.
bool game_logic2::CheckDestroy(cells checker) {
    const cells found = Game::CheckDestroy(GamePart::board, checker);
    if (found.empty()) return false;
    queue_destroy = found;
    return true;
}

void game_logic2::runDestroy() {
    if (queue_destroy.empty()) return GamePart_Result_destroy::Finish();
    test_logic::is_checking = true;
    game_timer::pause(timing::step_pause);
    ny_Random::gameRandom.Print("计算前");
    // The queue is emptied as it is handed over, so a step cannot start twice from the same
    // origins.
    plan_ = plan_step(GamePart::board, ny_Random::gameRandom, std::exchange(queue_destroy, {}), move);
    result_ = {};
    result_.SetResult(plan_);
    showStep();
    // Both calls are timed from now, not from each other. After a lightning the tiles clear at 1
    // second and fall at 1.2.
    ny_update::doLater(
        key, [this] { clearStep(); }, plan_.delay);
    ny_update::doLater(
        key, [this] { fallStep(); }, plan_.delay + refill_delay);
}

void game_logic2::showStep() const {
    const auto view = GamePart::view();
    for (const taken_star& star : plan_.taken) {
        // Specials in the match go off at once, those set off by a blast 0.3 seconds later.
        const float pause = plan_.matched.has(star.at) ? 0 : timing::chained_blast;
        if (star.fun > BfNormal) view->PlaySpecial(star, pause, plan_.effect_time);
    }
    // Tiles that are about to become a special say so at once.
    for (const new_special& special : plan_.specials)
        for (cell c : special.region)
            if (const star_ref& star = GamePart::board.GetStar(c)) star->play_touch(0);
    if (plan_.extra_move) {
        // An extra move implies at least one new special, so the first may be read without a
        // check.
        rewards::extra_move(plan_.specials[0].at, mover_);
    } else if (move.count > 1) {
        // `plan_step` has counted this step already: the first has count 1 and gets no cheer, the
        // third gets cheer 2.
        view->PlayCheer(move.count - 1);
    }
}

void game_logic2::clearStep() {
    board& board = GamePart::board;
    const auto view = GamePart::view();
    // All tiles are checked before the first is touched, because the loops below dereference them.
    for (const taken_star& taken : plan_.taken) {
        if (board.GetStar(taken.at)) continue;
        // Somebody else has taken it since the step began.
        Loger::Error(fmt::format("check destroy star error: [{0},{1}]", taken.at.x, taken.at.y));
        // The fall of this step is still scheduled and would otherwise run on a board that does
        // not fit the plan.
        ny_update::ClearLater(key);
        return GamePart::EnterRoom();
    }
    for (const new_special& special : plan_.specials) {
        std::vector<star_ref> region;
        for (cell c : special.region) region.push_back(board.GetStar(c));
        // Comes before the pictures are recycled, since the view takes over those of the region;
        // tiles left without one are then not shown being destroyed.
        view->PlayNewSpecial(*board.GetStar(special.at), region);
    }
    for (const taken_star& taken : plan_.taken) {
        game_star& star = *board.GetStar(taken.at);
        if (star.go) view->PlayDestroy(star);
        view->RecylceStar(star);
        // The same condition as in `merge_normal_special`, so what flies to the player agrees with
        // the energy counted in the plan.
        if (move.play_type == play_type::normal && star.kind == move.play_kind) rewards::energy(star, mover_);
    }
    // Comes after the showing, which still finds the tiles through the board.
    clear_step(board, plan_);
    if (const auto* player = GamePart::GetPlayerInfo(mover_)) view->SetAddScore(*player, move.all_socre);
}

void game_logic2::fallStep() {
    for (cell c : plan_.made()) {
        // The old picture was recycled in `clearStep`. The new one must be there before the fall,
        // so that it comes down with its tile.
        GamePart::view()->CreateStar(*GamePart::board.GetStar(c));
        GamePart::board.GetStar(c)->SetToPos();
    }
    new_tiles tiles;
    // `land` adds the new tiles to the result right away, so it is complete when the delayed
    // action hands it over.
    land(fall_step(GamePart::board, plan_, tiles), [this] {
        GamePart_Result_destroy::AddResult(std::move(result_));
        check_move_end();
    });
}

// Also used by `game_logic_server` after it has filled the drop queues. What moved is left in
// `queue_move`, so a caller may go on with `check_move_end`.
void game_logic2::check_empty(cells columns, std::function<void()> finish) {
    new_tiles tiles;
    land(Game::check_empty(GamePart::board, columns, tiles), std::move(finish));
}

void game_logic2::land(const step_fall& fall, std::function<void()> finish) {
    if (!fall.complete) {
        Loger::Debug("======= 未找到掉落方块 ==========");
        // The finish action is dropped here, as the board still has gaps.
        return GamePart::EnterRoom();
    }
    queue_move = fall.moved;
    result_.SetNewStar(fall);
    if (finish) ny_update::doLater(key, std::move(finish), fall.longest);
}

void game_logic2::check_move_end() {
    // Emptied first, because a further step fills it again when its tiles land.
    const cells moved = std::exchange(queue_move, {});
    if (CheckDestroy(moved)) return runDestroy();
    ny_Random::gameRandom.Print("计算后");
    test_logic::is_checking = false;
    // A check with nothing moved ends without reporting a move.
    if (!moved.empty()) seat::EndMove(mover_, move.all_socre);
    // The action is taken out of the member before it runs, so it may itself call `reset_logic`
    // with a new one without losing it.
    if (const auto finish = std::exchange(finish_, nullptr)) finish();
    GamePart_Result_destroy::Finish();
}

}  // namespace Game
