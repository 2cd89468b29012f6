/*
 * Plays the hammer's blow, both for the local player's pick and for one the server tells of.
 * on_down uses up the waiting action, spends the skill and, on an idle board, plays the blow
 * ahead; server_logic later compares that one with the reply, or replays another player's. Both
 * ways meet in strike, which shows the swing and runs the hit after a delay under ins, so Clear
 * also drops a hit that is still waiting.
 */
#include "board/session/gskill_hammer.h"

#include "board/records/block_info.h"
#include "board/rules/timings.h"
#include "board/session/game_logic_server.h"
#include "board/session/game_part.h"
#include "board/session/game_timer.h"
#include "board/session/test_logic.h"
#include "core/hub/frame_hub.h"

using nyFramework::ny_update;

namespace Game {

void gSkill_hammer::Show(std::function<void()> use) {
    event_use = std::move(use);
    GamePart::view()->ShowHammer(event_use != nullptr);
}

void gSkill_hammer::Hide() {
    event_use = nullptr;
    GamePart::view()->HideHammer();
}

void gSkill_hammer::Clear() {
    Hide();
    ny_update::ClearLater(ins);
}

void gSkill_hammer::on_down(cell c) {
    const star_ref star = GamePart::GetStar(c.x, c.y);
    if (!event_use || !star || GamePart::wait) return;
    // Taken out first, so that a second tap finds nothing to use. It must be held here as well,
    // because strike calls Show without an action and so empties event_use before use runs.
    const auto use = std::exchange(event_use, nullptr);
    GamePart::UseSkill(GameCommon::SkHammer, star);
    client_logic(c);
    use();
}

void gSkill_hammer::client_logic(cell c) {
    if (game_logic2::checking()) return;
    strike(c, GamePart::Round_Uid, [c] {
        GamePart::LOGIC.queue_destroy = {c};
        GamePart::LOGIC.reset_logic(play_type::normal);
        GamePart::LOGIC.runDestroy();
    });
}

void gSkill_hammer::check_server(const VexMatch3::BlockChangeRsp& change) {
    // A pick on a busy board was sent, but not played.
    if (GamePart_Result_destroy::isEmpty()) return GamePart::EnterRoom();
    GamePart_Result_destroy::CheckResult(change.block_match_result_list());
}

/// Another player's blow is replayed; the own one was played ahead and is checked.
void gSkill_hammer::server_logic(const VexMatch3::UseSkillRsp& reply) {
    VexMatch3::BlockChangeRsp change;
    if (!change.ParseFromString(reply.data())) throw std::invalid_argument("a hammer's blow cannot be read");
    if (change.cur_player().usr_basic_info().uid() == GamePart::link().Uid()) return check_server(change);
    game_logic_server::Init(change.cur_player(), play_type::normal);
    const auto replay = [change] { game_logic_server::Play(change.block_match_result_list()); };
    // A reply without a block gives {-1, -1}, which is off the board, so the result is replayed at
    // once without a swing.
    const cell hit = reply.block_size() > 0 ? cell_of(reply.block(0)) : cell{-1, -1};
    if (!hit.on_board()) return replay();
    game_logic_server::SetMove({hit});
    strike(hit, change.cur_player().usr_basic_info().uid(), replay);
}

void gSkill_hammer::strike(cell c, std::int64_t uid, std::function<void()> hit) {
    Show();
    GamePart::view()->PlaySound(skill_sound);
    game_timer::pause(timing::hammer_pause);
    test_logic::is_checking = true;
    GamePart::view()->PlayHammer(c, uid);
    const auto strike = [hit = std::move(hit)] {
        Hide();
        hit();
    };
    ny_update::doLater(ins, strike, timing::hammer_swing);
}

}  // namespace Game
