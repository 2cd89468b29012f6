/// What the local player does, and what the server hears of it.
#include "board/records/block_info.h"
#include "board/rules/moves.h"
#include "board/session/game_part.h"
#include "board/session/game_tips.h"
#include "board/session/print.h"
#include "board/session/seat.h"
#include "core/tools/loger.h"
#include "core/tools/message_dump.h"

void GamePart::send(GameCommon::Match3SEL command, const google::protobuf::Message& message) {
    // Raised before the message goes out, so that Swape, UseTool and UseSkill turn away a second
    // action until GameSrvMessage's queued step lowers it again.
    wait = true;
    Game::game_tips::Clear();
    Game::GamePart_Result_destroy::Start();
    link().SendGameMsg(command, message);
}

void GamePart::Swape(Game::cell a, Game::cell b) {
    if (wait) return;
    Game::GamePart_Print::swap(a, b, board);
    if (const VexMatch3::PlayerInfo* player = GetPlayerInfo(link().Uid())) {
        // Changes just the seat's display: with 3 plays left it shows 2 at once, while
        // remain_play_times stays 3 in the record.
        Game::seat::SetTurn(link().Uid(), player->remain_play_times() - 1);
    }
    VexMatch3::BlaockMoveReq request;
    *request.mutable_first_block() = Game::block_at(a);
    *request.mutable_second_block() = Game::block_at(b);
    send(GameCommon::MsBlockMoveReq, request);
}

void GamePart::UseTool(GameCommon::PropsKind kind, const std::vector<Game::star_ref>& stars) {
    if (wait) return;
    VexMatch3::UsePropsReq request;
    request.set_props_kind(kind);
    // The list must hold no null star, since each is asked for its cell; UseSkill, by contrast,
    // takes a null star as a skill without a target.
    for (const Game::star_ref& star : stars) *request.add_block() = Game::block_at(star->pos());
    send(GameCommon::MsUsePropsReq, request);
}

void GamePart::UseSkill(GameCommon::SkillsKind kind, const Game::star_ref& star) {
    if (wait) return;
    VexMatch3::UseSkillReq request;
    request.set_skill_kind(kind);
    if (star) {
        *request.add_block() = Game::block_at(star->pos());
        Loger::Debug(AUtils::PrintInfo(request.block(0)));
    }
    send(GameCommon::MsUseSkillReq, request);
}

bool GamePart::CheckCanMove() {
    if (const auto movable = Game::check_can_move(board)) {
        Loger::Debug("可移动：" + std::to_string(movable->x) + "," + std::to_string(movable->y));
        return true;
    }
    Loger::Debug("没有可移动");
    // Whatever is spent before the answer is spent on a board that the player has not seen.
    wait = true;
    // Goes past send, so the tips and the result record are left alone. The mixed board comes back
    // through __deadLockRsp.
    link().SendGameMsg(GameCommon::MsCheckDeadlockReq, VexMatch3::CheckDeadlockReq());
    return false;
}
