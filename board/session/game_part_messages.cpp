/// What the server says of the match. Every message waits twice: until the match is built, and until its board is
/// ready.

#include "board/records/block_info.h"
#include "board/rules/timings.h"
#include "board/session/game_logic_server.h"
#include "board/session/game_part.h"
#include "board/session/game_swaper.h"
#include "board/session/game_timer.h"
#include "board/session/game_tips.h"
#include "board/session/gskill_hammer.h"
#include "board/session/gskill_refresh.h"
#include "board/session/msg_queue.h"
#include "board/session/prop_mgr.h"
#include "board/session/seat.h"
#include "board/session/test_logic.h"
#include "core/content/content_ids.h"
#include "core/hub/frame_hub.h"
#include "core/tools/loger.h"
#include "core/tools/message_dump.h"

using Game::game_logic2;
using Game::game_swaper;
using Game::GamePart_MsgQueue;
using Game::test_logic;
using nyFramework::ny_update;

namespace {

constexpr int win_sound = 25_sound;

/// When a message's board is ready for it.
bool board_idle() {
    return GamePart::isINIT && !game_logic2::checking();
}
// A new turn needs this stricter test because takeTurn cancels the swapper: begun during a swap,
// it would cut off the move being shown.
bool board_still() {
    return board_idle() && !game_swaper::Swaping;
}

template <class Body>
std::shared_ptr<const Body> as(const GamePart::Message& message) {
    // The cast shares ownership with the message, so the body lives as long as a queued handler
    // holds it. A null message fails here too and throws.
    auto body = std::dynamic_pointer_cast<const Body>(message);
    if (!body) throw std::invalid_argument("an in-match message has the wrong body");
    return body;
}

template <class Body>
Body parse(const std::string& data) {
    Body body;
    if (!body.ParseFromString(data)) throw std::invalid_argument("an in-match message cannot be read");
    return body;
}

}  // namespace

void GamePart::GameSrvMessage(GameCommon::Match3SEL cmd, Message body, std::int32_t code) {
    // Who has left a match of four still hears of it: that must neither pile up in the lobby nor cover it.
    if (!link().has_room() || !GamePart_MsgQueue::isRunning()) return;
    // Tested before anything touches the body, which is absent when there is an error. The rest of
    // the message is not used: entering again replaces the state.
    if (code != 0) {
        Loger::Debug("========= 游戏错误码 ===========");
        // What was on its way when the match ended is refused.
        if (!isOver) EnterRoom();
        return;
    }
    if (cmd == GameCommon::MsGameOverBrd) {
        // Kept as soon as it arrives rather than when its place in the queue comes, so EnterRoom
        // and enterReply can show the result even if the match is never built.
        ending_ = as<VexMatch3::GameOverRsp>(body);
        isOver = true;
    }
    GamePart_MsgQueue::AddMsg(
        nullptr, [] { return isINIT; },
        [cmd, body] {
            // Asked again because the room may have been left while the message waited.
            if (!link().has_room()) return;
            // Lowered for every message and before dispatch, so that a handler can raise it again,
            // as __deadLockRsp does.
            wait = false;
            dispatch(cmd, body);
        });
}

void GamePart::dispatch(GameCommon::Match3SEL cmd, const Message& body) {
    switch (cmd) {
        case GameCommon::MsBlockMoveRsp:
            return __blockMoveRsp(as<VexMatch3::BlockChangeRsp>(body));
        case GameCommon::MsUsePropsRsp:
            return __usePropsRsp(as<VexMatch3::UsePropsRsp>(body));
        case GameCommon::MsUseSkillRsp:
            return __useSkillRsp(as<VexMatch3::UseSkillRsp>(body));
        case GameCommon::MsCheckDeadlockRsp:
            return __deadLockRsp(*as<VexMatch3::CheckDeadlockRsp>(body));
        case GameCommon::MsRoundStartBrd:
            return __roundStartBrd(as<VexMatch3::Match3Context>(body));
        case GameCommon::MsTurnPlayBrd:
            return __turnPlayBrd(as<VexMatch3::Match3Context>(body));
        case GameCommon::MsGameOverBrd:
            return __gameOverBrd(as<VexMatch3::GameOverRsp>(body));
        default:
            // A command without a case is dropped quietly, though wait has already been lowered
            // for it.
            return;
    }
}

/// The own cascade may still run: its steps are compared when both sides are complete.
void GamePart::__blockMoveRsp(std::shared_ptr<const VexMatch3::BlockChangeRsp> reply) {
    if (reply->cur_player().usr_basic_info().uid() == link().Uid()) {
        GamePart_MsgQueue::AddMsg(
            reply, [] { return isINIT && !game_swaper::Swaping; },
            [reply] {
                // The move was played on a board that is gone: nothing will end that this could be compared with.
                if (Game::GamePart_Result_destroy::isEmpty() && !test_logic::is_checking) return EnterRoom();
                Game::GamePart_Result_destroy::CheckResult(reply->block_match_result_list());
            });
    } else {
        GamePart_MsgQueue::AddMsg(reply, board_idle, [reply] { showMove(*reply); });
    }
}

void GamePart::showMove(const VexMatch3::BlockChangeRsp& reply) {
    // The reply's data is the move request itself, serialised, and tells which two cells were
    // swapped.
    const auto move = parse<VexMatch3::BlaockMoveReq>(reply.data());
    const std::int64_t uid = reply.cur_player().usr_basic_info().uid();
    if (const VexMatch3::PlayerInfo* player = GetPlayerInfo(uid)) {
        Game::seat::SetTurn(uid, player->remain_play_times() - 1);
    }
    // Raised before the swap starts, so that a skill or the end of the match, both of which wait
    // for it to be false, cannot slip in between the swap and its cascade.
    test_logic::is_checking = true;
    Loger::Debug("移动格子" + AUtils::PrintInfo(move));
    const Game::cell first = Game::cell_of(move.first_block());
    const Game::cell second = Game::cell_of(move.second_block());
    // Runs after showMove has returned, hence the copies. The player and the touched cells have to
    // be set before Play begins the steps.
    game_swaper::SwapeStar(first, second, [reply, move] {
        Game::game_logic_server::Init(reply.cur_player(), Game::play_type::normal);
        Game::game_logic_server::SetMove({Game::cell_of(move.first_block()), Game::cell_of(move.second_block())});
        Game::game_logic_server::Play(reply.block_match_result_list());
    });
    view()->PlayHand(first, second);
}

void GamePart::__usePropsRsp(std::shared_ptr<const VexMatch3::UsePropsRsp> reply) {
    // On the local player's turn the reply is taken even during a cascade; another player's prop
    // waits until the board is idle.
    GamePart_MsgQueue::AddMsg(
        reply, [] { return isINIT && (own_turn() || !game_logic2::checking()); },
        [reply] {
            Loger::Debug("使用道具");
            // The user of the prop is taken to be whoever has the turn, not read from the reply.
            if (own_turn()) {
                link().prop_used(reply->props_kind());
            } else if (const VexMatch3::PlayerInfo* player = GetPlayerInfo(Round_Uid)) {
                Game::seat::SetTool(Round_Uid, 0);
                view()->UseProp(*player);
            }
            Game::gPropMgr::server_logic(reply->props_kind(), *reply);
        });
}

void GamePart::__useSkillRsp(std::shared_ptr<const VexMatch3::UseSkillRsp> reply) {
    GamePart_MsgQueue::AddMsg(
        reply, [] { return isINIT && !test_logic::is_checking; },
        [reply] {
            // Any skill kind besides the two below changes nothing but the seat, and that only for
            // another player.
            if (!own_turn()) Game::seat::SetSkill(Round_Uid, reply->skill_kind(), false);
            if (reply->skill_kind() == GameCommon::SkSwap) Game::gSkill_refresh::Run(*reply);
            if (reply->skill_kind() == GameCommon::SkHammer) Game::gSkill_hammer::server_logic(*reply);
        });
}

void GamePart::__deadLockRsp(const VexMatch3::CheckDeadlockRsp& reply) {
    const auto context =
        std::make_shared<const VexMatch3::Match3Context>(parse<VexMatch3::Match3Context>(reply.data()));
    if (!context->has_block_table()) return;
    // Holds the player back until the mixed board is in place. When the reply brings no table, the
    // return above leaves wait lowered and he may go on.
    wait = true;
    GamePart_MsgQueue::AddMsg(context, board_idle,
                              [context] { Game::gSkill_refresh::PlayServer(context->block_table()); });
}

/// The clock starts when the word comes, the turn itself when the board is ready for it.
float GamePart::turn_time(const VexMatch3::Match3Context& context) {
    // The cast comes before the division to keep the fraction, and one second is held back: 25500
    // gives 25.5 - 1 = 24.5.
    return static_cast<float>(context.countdown_tms()) / 1000 - 1;
}

void GamePart::logRound(const VexMatch3::Match3Context& context) {
    Loger::Debug("切换回合: " + std::to_string(context.rounds()));
}

void GamePart::logTurn(const VexMatch3::Match3Context& context) {
    Loger::Debug("切换玩家: " + std::to_string(context.rounds()));
}

void GamePart::__roundStartBrd(std::shared_ptr<const VexMatch3::Match3Context> context) {
    Game::game_timer::runTimer(turn_time(*context));
    logRound(*context);
    GamePart_MsgQueue::AddMsg(context, board_still, [context] { startRound(*context); });
}

void GamePart::__turnPlayBrd(std::shared_ptr<const VexMatch3::Match3Context> context) {
    Game::game_timer::runTimer(turn_time(*context));
    logTurn(*context);
    GamePart_MsgQueue::AddMsg(context, board_still, [context] { takeTurn(*context, Turn::next); });
}

void GamePart::startRound(const VexMatch3::Match3Context& context) {
    logTurn(context);
    takeTurn(context, Turn::first_of_round);
    // Has to follow takeTurn, which may set the previous player's counter to 0; the other way
    // round that 0 would be left standing.
    Game::seat::ResetTurn();
    test_logic::is_checking = true;
    // Until this release, skills and the end of the match stay in the queue. Its key is ins, so
    // halt drops it with the match's other delayed calls.
    ny_update::doLater(
        ins, [] { test_logic::is_checking = false; }, Game::timing::round_hold);
}

void GamePart::takeTurn(const VexMatch3::Match3Context& context, Turn turn) {
    Game::game_tips::Clear();
    game_swaper::Cancel();
    Game::gSkill_hammer::Hide();
    Game::gPropMgr::HideAll();
    const std::int64_t before = std::exchange(Round_Uid, context.current_uid());
    Round = context.rounds();
    // Rebuilt each turn from the server's values, so the client's draws do not depend on how many
    // it made in earlier turns.
    ny_Random::gameRandom = ny_Random(context.current_seed(), context.usage_count());
    view()->SetRound(Round);
    view()->UpdatePlayer();
    Game::game_timer::ResetTimer();
    // Somebody who joins in the middle of a turn gets no banner and no reset of the tiles, and
    // play begins at once.
    if (turn == Turn::resumed) {
        view()->PlaySound(turn_sound);
        return playTurn();
    }
    // If A had the turn and B has it now, A's counter drops to 0; a player who keeps the turn
    // keeps his counter.
    if (Round_Uid != before) Game::seat::SetTurn(before, 0);
    for (Game::cell c : Game::reset_temp(board)) board.GetStar(c)->OnCreate();
    announceTurn(turn);
}

/// The turn begins when its banner has been read.
void GamePart::announceTurn(Turn turn) {
    if (turn == Turn::first_of_round) {
        view()->PlayRound(Round);
    } else {
        view()->PlayTurn();
    }
    const auto begin = [] {
        for (Game::cell c : Game::cells::all()) {
            if (const Game::star_ref& star = board.GetStar(c))
                star->play_touch(Game::timing::column_ripple * static_cast<float>(c.x));
        }
        playTurn();
    };
    // Its key differs from the one startRound uses for its release, so the two delayed calls can
    // be cancelled separately.
    ny_update::doLater(game_logic2::key, begin, Game::timing::turn_start);
}

void GamePart::playTurn() {
    Game::game_timer::Play();
    // The order matters: CheckCanMove asks the server to mix a board without moves, so that
    // request comes only from the client whose turn it is. No tip is sought on such a board.
    if (own_turn() && CheckCanMove()) Game::game_tips::CheckBast();
}

void GamePart::__gameOverBrd(std::shared_ptr<const VexMatch3::GameOverRsp> result) {
    GamePart_MsgQueue::AddMsg(
        result, [] { return isINIT && !test_logic::is_checking && !game_swaper::Swaping; },
        [result] { endMatch(*result); });
}

/// The winner, who is the local player whenever he has won; his own record when nobody has.
const VexMatch3::PlayerInfo* GamePart::resultPlayer(const VexMatch3::GameOverRsp& result) {
    const VexMatch3::PlayerInfo* winner = nullptr;
    const VexMatch3::PlayerInfo* own = nullptr;
    for (const VexMatch3::GameOverReward& reward : result.rank_reward()) {
        const VexMatch3::PlayerInfo& player = reward.player_info();
        const bool is_own = player.usr_basic_info().uid() == link().Uid();
        if (is_own) own = &player;
        // If both partners have won and the other is listed first, he is taken and then replaced
        // by the local player; listed second, he does not displace him. The pointer leads into
        // result and lasts no longer than it.
        if (player.won_status() == VexMatch3::WsWon && (!winner || is_own)) winner = &player;
    }
    return winner ? winner : own;
}

void GamePart::showWinner(const VexMatch3::PlayerInfo& winner) {
    // The light falls on him as if it were his turn.
    Round_Uid = winner.usr_basic_info().uid();
    if (Round_Uid == link().Uid()) view()->PlaySound(win_sound);
    for (const VexMatch3::PlayerInfo& player : player_list) {
        const std::int64_t uid = player.usr_basic_info().uid();
        const VexMatch3::PlayerInfo* partner = GetTeamerInfo(uid);
        // In a match of four the winner's partner is shown as a winner too; otherwise there is no
        // partner and just the winner himself is.
        view()->PlayEnd(player, uid == Round_Uid || (partner && partner->usr_basic_info().uid() == Round_Uid));
    }
    view()->UpdatePlayer();
    view()->PlayGameOver(winner);
}

void GamePart::endMatch(const VexMatch3::GameOverRsp& result) {
    Loger::Debug("游戏结束");
    // Emptied here so that a later EnterRoom does not show the same result again, while kept holds
    // the object until this method returns.
    const auto kept = std::exchange(ending_, nullptr);  // it may be this result
    // Neither does a turn begin that was announced, nor is an answer missed that will not come any more.
    halt();
    if (link().has_room()) link().match_over();
    // Null when nobody has won and the local player is not in the list; the result is then still
    // shown, without the winner's scene.
    if (const VexMatch3::PlayerInfo* winner = resultPlayer(result)) showWinner(*winner);
    Game::game_timer::ResetTimer();
    // Takes its own copy of the result, because kept is released long before this runs.
    const auto close = [result] {
        player_list.clear();
        ClearGame();
        link().show_result(result);
    };
    // Must be planted after halt, which clears delayed calls under this very key and would
    // otherwise remove it, leaving the result unshown.
    ny_update::doLater(ins, close, Game::timing::game_over);
}
