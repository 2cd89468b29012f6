/*
 * Plays a board prop in two ways. The local player's use is chosen and played ahead, then compared
 * with the server's reply; another player's use is rebuilt from that reply and replayed. Both ways
 * go through one routine that changes the board data at once and schedules the visible hit for
 * later. The open selection, the own use in progress and the tiles not yet redrawn are kept here
 * between calls. Where the two sides cannot be brought together, the room is entered again.
 */
#include "board/session/prop_mgr.h"

#include <algorithm>

#include "board/records/prop_record.h"
#include "board/rules/timings.h"
#include "board/session/game_logic_server.h"
#include "board/session/game_part.h"
#include "board/session/game_timer.h"
#include "board/session/game_tips.h"
#include "board/session/print.h"
#include "board/session/seat.h"
#include "board/session/test_logic.h"
#include "core/hub/frame_hub.h"
#include "core/tools/loger.h"
#include "core/tools/message_dump.h"

using nyFramework::ny_update;

namespace Game {
namespace {

// Delayed calls and the frame update are registered under this one key, so a single clear drops
// whatever a use still has pending.
constexpr const char* key = "gPropMgr";

// A prop that waits for its tile, with the action to run once it is really used.
struct selection {
    GameCommon::PropsKind kind;
    std::function<void()> use;
};
std::optional<selection> selected;

/// The local player's use, until the server's word on it has come and all its stages have begun.
struct own_use {
    // Compared with the kind in the reply, so that an answer to some other prop is not taken for
    // this one.
    PropsKind kind;
    // Set at the hit. The hat needs it, since its reply can come before or after the hit.
    bool shown = false;
    // Empty until the server's reply is in; the second stage reads its special from here.
    std::optional<prop_result> result = {};
};
std::optional<own_use> own;

/// Changed tiles that still have their old look.
cells unseen;

// --- every use -------------------------------------------------------------------------------------------------------

void show_all(const prop_play& play) {
    for (cell c : unseen) gPropMgr::Reveal(c);
    for (const auto& [from, to] : play.swaps) {
        GamePart::board.GetStar(from)->SetToPos();
        GamePart::board.GetStar(to)->SetToPos();
    }
}

// Common to both ways and to the second stage. The hit comes `time.hit - early` after the call, so
// a positive `early` brings it forward. The play is copied into the delayed call, which outlives
// the caller's object.
void start(const prop_play& play, std::int64_t uid, std::function<void()> hit, float early = 0) {
    const auto view = GamePart::view();
    const prop_time time = time_of(play);
    test_logic::is_checking = true;
    game_timer::pause(time.pause);
    if (!play.second_stage) view->PlaySound(skill_sound);
    GamePart_Print::prop(play, GamePart::board);
    // From here on the data is ahead of the picture. The changed cells are noted in `unseen` so
    // that they can be redrawn one by one, or together at the hit.
    apply(GamePart::board, play);
    for (const changed_star& change : play.changes) unseen.add(change.at);
    seat::SetTool(uid, 0);
    if (const auto* player = GamePart::GetPlayerInfo(uid)) view->PlayProp(play, *player);
    const auto strike = [play, uid, hit = std::move(hit)] {
        show_all(play);
        seat::SetTool(uid, 0);  // stars of the last move may have arrived since
        hit();
    };
    ny_update::doLater(key, strike, time.hit - early);
}

/// The lamp's moves come one after the other.
void give_moves(std::int64_t uid) {
    // Schedules one move per entry of the table. The limit passed is `most_moves` instead of the
    // usual moves of a turn, as otherwise a player with a full turn would gain nothing.
    for (float after : timing::lamp_moves) {
        ny_update::doLater(
            key, [uid] { seat::AddTurn(uid, most_moves); }, after);
    }
}

/// The duck clears its row itself, from the right; each column falls by one.
void sweep(const prop_play& play, const std::function<void(cell)>& clear) {
    // Without a new row there is nothing to sweep, so callers can call this for any prop.
    if (play.row.empty()) return;
    for (cell c : play.hit) {
        // The rightmost column, x = board_size - 1, waits for `duck_start` alone; the one to its
        // left waits one `duck_step` longer, and so on to x = 0.
        const float after = timing::duck_start + timing::duck_step * static_cast<float>(board_size - 1 - c.x);
        const auto step = [c, clear] {
            const star_ref star = GamePart::board.GetStar(c);
            if (!star) return;
            if (star->go) GamePart::view()->PlayDestroy(*star);
            GamePart::view()->RecylceStar(*star);
            // Comes after the picture calls, because the callback takes the star off the board
            // data.
            clear(c);
        };
        // The column is checked for gaps `duck_fall` after its tile was cleared, so the removal
        // has to be scheduled for the earlier time.
        ny_update::doLater(key, step, after);
        ny_update::doLater(
            key, [c] { GamePart::LOGIC.check_empty(cells::column(c.x)); }, after + timing::duck_fall);
    }
}

// --- the own use -----------------------------------------------------------------------------------------------------

void cascade(const prop_play& play) {
    // Hit tiles are destroyed first, unless a new row came in: then the sweep clears them itself,
    // and destroying them here too would do it twice. In that case, and when nothing was hit, the
    // moved tiles are checked for matches.
    game_logic2& logic = GamePart::LOGIC;
    if (!play.hit.empty() && play.row.empty()) {
        logic.queue_destroy = play.hit;
        logic.runDestroy();
    } else {
        logic.queue_move = play.moved;
        logic.check_move_end();
    }
}

/// As the board's engine would have recorded it.
gResultInfo_destroy swept_row(const prop_play& play) {
    // Reads the stars of row 0 as they are now, so it has to run before the play is applied.
    // Without a new row the step stays empty.
    gResultInfo_destroy step;
    if (play.row.empty()) return step;
    for (cell c : cells::row(0)) step.add_destroy(*GamePart::board.GetStar(c));
    for (const new_star& star : play.row) step.add_new_star({star.at, star.kind});
    return step;
}

// Needs `own` with its result filled in. It takes both away first, so the use counts as finished.
// Then the local draw is set against the server's: one special on one side alone means the boards
// differ, none on both sides frees the board, and one on both starts the second stage.
void fire_own_special() {
    const std::optional<prop_result> result = std::exchange(own, std::nullopt)->result;
    const std::optional<prop_play> play = draw_special(GamePart::board, ny_Random::gameRandom);
    if (play.has_value() != result->special.has_value()) {
        if (!play) Loger::Debug("客户都未选中特殊方块");
        return GamePart::EnterRoom();
    }
    if (!play) {
        test_logic::is_checking = false;
        if (GamePart::CheckCanMove()) game_tips::CheckBast();
        return;
    }
    start(*play, GamePart::Round_Uid, [play, steps = result->special_steps] {
        // The server's steps are already known, so they are stored before the cascade that will be
        // compared with them.
        GamePart_Result_destroy::CheckResult(steps);
        GamePart::LOGIC.reset_logic(play_type::prop);
        cascade(*play);
    });
}

/// An answer without steps to compare would not be missed otherwise.
void watch_for_answer() {
    // Recorded steps have their own timeout, started when the move finishes. Without them this
    // delayed call is what notices that no reply came.
    if (own->result || !GamePart_Result_destroy::isEmpty()) return;
    const auto unanswered = [] {
        if (own && !own->result) GamePart::EnterRoom();
    };
    ny_update::doLater(key, unanswered, timing::answer);
}

/// The special goes off when both sides agree on what was before it. The board stays busy until then.
void await_second_stage() {
    test_logic::is_checking = true;
    watch_for_answer();
    // Polls on each frame until the reply is there and the first stage has nothing left to
    // compare.
    ny_update::doUpdate(key, [](float) {
        if (!own->result || GamePart_Result_destroy::isWaiting()) return;
        ny_update::RemoveUpdate(key);
        // Drops the answer timeout as well. It must happen before the special is fired, because
        // the new hit is scheduled under the same key and would be cleared with it.
        ny_update::ClearLater(key);
        fire_own_special();
    });
}

// The choice draws from the match's generator, and `own` is set before anything is scheduled,
// since the hit and the reply both look at it.
void client_logic(const prop_row& prop, cell picked) {
    const std::int64_t uid = GamePart::Round_Uid;
    const prop_play play = prop.choose(GamePart::board, ny_Random::gameRandom, picked);
    own = {.kind = prop.kind};
    game_logic2& logic = GamePart::LOGIC;
    logic.reset_logic(play_type::prop, prop.kind == PkSrPunkBoy ? await_second_stage : nullptr);
    // The swept row is captured here, ahead of `start`, while the board still holds the old tiles.
    const auto hit = [play, row = swept_row(play)] {
        own->shown = true;
        if (!play.row.empty()) GamePart_Result_destroy::AddResult(row);
        cascade(play);
        // If the cascade left the board idle, no later step will wait for the server, so the reply
        // is watched for here.
        if (!test_logic::is_checking) watch_for_answer();
        // The hat's specials count when the server knows them too.
        if (play.kind == PkMagicHat) test_logic::is_checking = !own->result;
    };
    start(play, uid, hit);
    if (prop.kind == PkSrDeng) give_moves(uid);
    sweep(play, [uid](cell c) {
        GamePart::board.take(c);
        ++GamePart::LOGIC.move.all_socre;
        if (const auto* player = GamePart::GetPlayerInfo(uid)) {
            GamePart::view()->SetAddScore(*player, GamePart::LOGIC.move.all_socre);
        }
    });
}

void check_server(PropsKind kind, const VexMatch3::UsePropsRsp& reply) {
    // Without an own use that waits for it, it was played on a board that is gone.
    const bool awaited = own && own->kind == kind && !own->result;
    const std::optional<prop_result> result = result_of(reply);
    if (!awaited || !result) return GamePart::EnterRoom();
    own->result = result;
    // Frees the board if the hat's hit has already come; otherwise the hit itself does so. It
    // precedes the comparison, which looks for a possible move only when the flag is down.
    if (kind == PkMagicHat && own->shown) test_logic::is_checking = false;
    // For these three kinds an empty list is handed on in place of the server's steps.
    const bool cascades = kind != PkMagicHat && kind != PkSrLaba && kind != PkSrDeng;
    GamePart_Result_destroy::CheckResult(cascades ? result->steps : result_list());
}

void spend(const std::function<void()>& use) {
    if (const auto* player = GamePart::GetPlayerInfo(GamePart::link().Uid())) GamePart::view()->UseProp(*player);
    if (use) use();
}

// --- another player's use --------------------------------------------------------------------------------------------

void replay(const VexMatch3::UsePropsRsp& reply) {
    std::optional<prop_result> result = result_of(reply);
    const auto play = result ? play_of(reply, *result, GamePart::board) : std::nullopt;
    if (!play) return GamePart::EnterRoom();
    if (play->kind == PkSrLaba)
        for (const VexMatch3::BlockInfo& record : reply.black_list()) Loger::Debug(AUtils::PrintInfo(record));
    // An emperor without a known colour changes nothing here, so the replay ends before anything
    // is started.
    if (play->kind == PkSrEmperor && play->colour == BkUnknown) return;
    // A reply that names no player is credited to the one whose round it is.
    if (!result->player.has_usr_basic_info()) result->player.mutable_usr_basic_info()->set_uid(GamePart::Round_Uid);
    const std::int64_t uid = result->player.usr_basic_info().uid();
    if (!GamePart::GetPlayerInfo(uid)) return GamePart::EnterRoom();

    const auto special = [result, uid] {
        if (!result->special) return;
        start(fire_special(GamePart::board, *result->special), uid, [result] {
            game_logic_server::Init(result->player, play_type::prop);
            game_logic_server::Play(result->special_steps);
        });
    };
    game_logic_server::Init(result->player, play_type::prop);
    const bool swept = !play->row.empty();
    if (swept) {
        std::ranges::for_each(result->steps[0].special_black(), game_logic_server::logic_sBlock);
        // The first step was the swept row and its special blocks have just been handled. It is
        // removed before `hit` copies the result, or it would be played a second time.
        result->steps.erase(result->steps.begin());
    }
    const auto hit = [result, special, swept] {
        // With the sweep as the only step, nothing is left to play and the move is ended directly.
        if (swept && result->steps.empty()) return game_logic_server::End();
        game_logic_server::Play(result->steps, special);
    };
    start(*play, uid, hit, play->kind == PkDuck && !swept ? timing::duck_early : 0);
    if (play->kind == PkSrDeng) give_moves(uid);
    sweep(*play, [](cell c) { game_logic_server::logic_cBlock(block_at(c)); });
}

}  // namespace

void gPropMgr::Show(GameCommon::PropsKind kind, std::function<void()> use) {
    const prop_row* prop = find_prop(kind);
    if (!prop || !GamePart::CanPlay()) return;
    if (prop->picks) {
        selected = {kind, std::move(use)};
        return GamePart::view()->ShowPick(prop->kind);
    }
    GamePart::UseTool(kind);
    client_logic(*prop, {});
    spend(use);
}

void gPropMgr::on_touch_down(cell c) {
    const star_ref star = GamePart::GetStar(c.x, c.y);
    // The turn may be over since, or the board in motion.
    if (!selected || !star || !GamePart::CanPlay()) return;
    // Copied, because closing the selection empties it while its kind and action are still needed.
    const selection chosen = *selected;
    HideAll();
    spend(chosen.use);
    GamePart::UseTool(chosen.kind, {star});
    client_logic(*find_prop(chosen.kind), c);
}

void gPropMgr::server_logic(GameCommon::PropsKind kind, const VexMatch3::UsePropsRsp& reply) {
    const prop_row* prop = find_prop(kind);
    if (!prop) return;
    // In the tutorial even a use in the own turn is replayed from the reply, not checked.
    const bool played = GamePart::own_turn() && !GamePart::link().tutorial();
    played ? check_server(prop->kind, reply) : replay(reply);
}

void gPropMgr::HideAll() {
    if (std::exchange(selected, std::nullopt)) GamePart::view()->HidePick();
}

// The pending calls and `own` go together: the frame update reads `own` without testing whether it
// is set.
void gPropMgr::Clear() {
    HideAll();
    ny_update::ClearLater(key);
    ny_update::RemoveUpdate(key);
    own.reset();
    unseen = {};
}

void gPropMgr::Reveal(cell c) {
    const star_ref& star = GamePart::board.GetStar(c);
    // A cell is redrawn once per play. A second call, such as the one at the hit after the picture
    // has passed, finds it no longer listed and does nothing.
    if (!unseen.has(c) || !star) return;
    unseen.remove(c);
    GamePart::view()->CreateStar(*star);
    star->SetToPos();
}

}  // namespace Game
