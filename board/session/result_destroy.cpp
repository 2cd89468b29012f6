/*
 * Holds the steps of a move played ahead and the server's steps for it, and compares them once
 * both are complete. Steps are added during the move, `Finish` marks their end and `CheckResult`
 * brings the server's list; the last two may come in either order, and both end in the same check.
 * Agreement clears the state for the next move, disagreement enters the room again. The
 * whole-board comparison at the end is separate: it asks for the server's table, logs the outcome
 * and corrects nothing.
 */
#include "board/session/result_destroy.h"

#include <algorithm>

#include "board/records/block_info.h"
#include "board/rules/timings.h"
#include "board/session/game_part.h"
#include "board/session/game_tips.h"
#include "board/session/print.h"
#include "board/session/test_logic.h"
#include "core/hub/frame_hub.h"
#include "core/tools/loger.h"

using nyFramework::ny_update;

namespace Game {
namespace {

// Compares count and positions, not order or kind: stars at (1,0) and (2,0) match blocks listed as
// (2,0) and (1,0).
bool match_list(const std::vector<game_star>& stars, const block_list& blocks) {
    if (static_cast<int>(stars.size()) != blocks.size()) return false;
    return std::ranges::all_of(blocks, [&](const VexMatch3::BlockInfo& block) {
        return std::ranges::find(stars, cell_of(block), &game_star::pos) != stars.end();
    });
}

void print(const gResultInfo_destroy& info, const VexMatch3::BlockMatchResult& result) {
    Loger::Debug("======");
    GamePart_Print::result_destroy(info.destroy_list, result.clear_black(), "检测消除方块");
    GamePart_Print::result_destroy(info.special_list, result.special_black(), "检测生成特殊方块");
    GamePart_Print::result_destroy(info.new_star_list, result.new_black(), "检测掉落方块");
}

// New tiles alone do not count as a change.
bool changes(const VexMatch3::BlockMatchResult& step) {
    return step.clear_black_size() > 0 || step.special_black_size() > 0;
}

// A cell that is missing on either side counts as a difference, just as another kind or function
// does.
bool same_board(const board& board, const VexMatch3::BlockTable& table) {
    for (cell c : cells::all()) {
        const VexMatch3::BlockInfo* block = block_in(table, c);
        const star_ref& star = board.GetStar(c);
        if (!block || !star || static_cast<int>(block->block_kind()) != static_cast<int>(star->kind) ||
            static_cast<int>(block->block_finct()) != static_cast<int>(star->fun)) {
            return false;
        }
    }
    return true;
}

/// Both sides agree on the board; a prop may have more to do with it.
void settled() {
    if (!test_logic::is_checking && GamePart::CheckCanMove()) game_tips::CheckBast();
}

// Returns false so that a comparison can log its reason and fail in one statement.
bool disagree(std::string_view reason) {
    Loger::Debug(reason);
    return false;
}

}  // namespace

// Splits the taken tiles: with four taken and a special made on one of them, three go to
// `destroy_list` and one to `special_list`. The special's kind is read from the board, which must
// still hold a star there; its function comes from the plan.
void gResultInfo_destroy::SetResult(const step_plan& plan) {
    for (const taken_star& star : plan.taken) {
        if (!plan.made().has(star.at)) destroy_list.emplace_back(star.at, star.kind, star.fun);
    }
    for (const new_special& special : plan.specials) {
        special_list.emplace_back(special.at, GamePart::board.GetStar(special.at)->kind, special.fun);
    }
}

void gResultInfo_destroy::SetNewStar(const step_fall& fall) {
    for (const new_star& star : fall.new_tiles) new_star_list.emplace_back(star.at, star.kind, star.fun);
}

void GamePart_Result_destroy::Finish() {
    if (infoList.empty()) {
        // Copied before `Clear`, which would drop an answer that came early.
        const std::optional<result_list> answer = resultList;
        Clear();
        // Set after `Clear`, which resets it. The answer, now or later, is then judged on its own.
        without_steps_ = true;
        if (answer) CheckResult(*answer);
        return;
    }
    Loger::Debug("掉落完成，检测校验");
    isFinish = true;
    const auto missing = [] {
        Loger::Debug("======== 没有消除结果 ========");
        GamePart::EnterRoom();
    };
    // Starts the wait for the server. If the answer is already here, the check below cancels it
    // again.
    ny_update::doLater(key, missing, timing::answer);
    check();
}

void GamePart_Result_destroy::CheckResult(const result_list& result) {
    Loger::Debug("服务器返回结果，检测校验");
    // The flag serves for one answer and is taken down while reading it. That answer must clear
    // nothing and make no special, since nothing was recorded locally.
    if (std::exchange(without_steps_, false)) {
        // Nothing will end any more that this could be compared with.
        return std::ranges::any_of(result, changes) ? GamePart::EnterRoom() : settled();
    }
    resultList = result;
    check();
}

void GamePart_Result_destroy::check() {
    // Called from both sides; whichever comes first stops here and the second one does the
    // comparison.
    if (!isFinish || !resultList) return;
    ny_update::ClearLater(key);  // nothing is missing any more
    if (!same()) return GamePart::EnterRoom();
    Loger::Debug("校验成功");
    Clear();
    settled();
}

bool GamePart_Result_destroy::same() {
    const auto count = static_cast<size_t>(resultList->size());
    const auto step_at = [&](size_t i) -> const auto& {
        return resultList->at(static_cast<int>(i));
    };
    // On different counts the log is filled up to the longer side: two own steps against three
    // from the server print three pairs, the last with an empty own step.
    if (infoList.size() != count) {
        for (size_t i = 0; i < std::max(infoList.size(), count); ++i) {
            print(i < infoList.size() ? infoList[i] : gResultInfo_destroy(),
                  i < count ? step_at(i) : VexMatch3::BlockMatchResult());
        }
        return disagree("校验失败，消除次数不同");
    }
    for (size_t i = 0; i < count; ++i) {
        const VexMatch3::BlockMatchResult& step = step_at(i);
        print(infoList[i], step);
        // Cleared and special tiles decide. The new ones are printed for the log but not compared.
        if (!match_list(infoList[i].destroy_list, step.clear_black()) ||
            !match_list(infoList[i].special_list, step.special_black())) {
            return disagree("校验失败");
        }
    }
    return true;
}

bool GamePart_Result_destroy::isWaiting() {
    // The order matters: a finished move lacks the result, a stored result lacks the move's end,
    // and steps alone lack both. With none of these, nothing is open.
    const char* reason = isFinish            ? "校验等待结果"
                         : resultList        ? "校验等待消除"
                         : !infoList.empty() ? "校验等待消除和结果"
                                             : nullptr;
    if (reason) Loger::Debug(reason);
    return reason != nullptr;
}

void GamePart_Result_destroy::Clear() {
    infoList.clear();
    resultList.reset();
    isFinish = false;
    without_steps_ = false;
    ny_update::ClearLater(key);
}

void GamePart_check::check_allStar(std::function<void(bool same)> callback) {
    if (test_logic::is_checking) return;
    // The board is captured when the question is sent, so that the reply is held against that
    // moment's board and not a later one.
    const auto compare = [board = GamePart::board, callback](const Room::EnterRoomRsp& reply) {
        VexMatch3::Match3Context context;
        const bool read = reply.rsp_head().code() == 0 && context.ParseFromString(reply.context());
        // On a failed or unreadable reply, or one without a table, the callback is not called.
        if (!read || !context.has_block_table()) return;
        const bool same = same_board(board, context.block_table());
        GamePart_Print::S77_Table(board, context.block_table(), same);
        if (callback) callback(same);
    };
    GamePart::link().enter_room(compare);
}

}  // namespace Game
