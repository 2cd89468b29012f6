#include "board/session/gskill_refresh.h"

#include "board/rules/shuffle.h"
#include "board/rules/timings.h"
#include "board/session/game_part.h"
#include "board/session/game_timer.h"
#include "board/session/game_tips.h"
#include "board/session/print.h"
#include "board/session/test_logic.h"
#include "core/hub/frame_hub.h"
#include "core/tools/loger.h"

using nyFramework::ny_update;

namespace Game {
namespace {

/// An incomplete table asks for tiles that no board has.
face_grid faces_of(const VexMatch3::BlockTable& table) {
    face_grid wanted{};
    for (cell c : cells::all()) {
        const VexMatch3::BlockInfo* block = block_in(table, c);
        if (!block) continue;
        wanted[c] = {static_cast<BlockFunct>(block->block_finct()), static_cast<BlockFunct>(block->tmp_block_finct()),
                     static_cast<BlockKind>(block->block_kind())};
    }
    return wanted;
}

void settle(const star_grid& grid) {
    for (cell c : cells::all()) GamePart::board.place(c, grid[c]);
    test_logic::is_checking = GamePart::wait = false;
    GamePart::view()->HideRefresh();
    game_tips::CheckBast();
}

}  // namespace

void gSkill_refresh::Run(const VexMatch3::UseSkillRsp& reply) {
    VexMatch3::Match3Context context;
    if (!context.ParseFromString(reply.data())) throw std::invalid_argument("a refreshed board cannot be read");
    // The server's board is the new one already: a swap on the old one would be lost.
    test_logic::is_checking = true;
    GamePart::view()->PlaySound(skill_sound);
    game_timer::pause(timing::refresh_pause);
    GamePart::view()->PlayRefresh(context.current_uid());
    GamePart::view()->ShowRefresh();
    ny_update::doLater(
        ins, [context] { PlayServer(context.block_table()); }, timing::refresh_show);
}

void gSkill_refresh::PlayServer(const VexMatch3::BlockTable& table) {
    GamePart_Print::refresh(GamePart::board, table);
    // A hammer must not fall on tiles that are still on their way.
    test_logic::is_checking = GamePart::wait = true;
    // Who goes where is a matter of looks: the match's generator must not notice.
    const mixed_board mixed = arrange(GamePart::board, faces_of(table), ny_Random::ins());
    if (mixed.error == mix_error::unknown_face) return refresh_error("交换错误 1");
    if (mixed.error == mix_error::too_few) return refresh_error("交换错误2");
    GamePart::view()->PlayStars(mixed.grid, timing::refresh_flight);
    ny_update::doLater(
        ins, [grid = mixed.grid] { settle(grid); }, timing::refresh_flight);
}

void gSkill_refresh::refresh_error(std::string_view text) {
    Loger::Error(text);
    GamePart::EnterRoom();
}

void gSkill_refresh::Clear() {
    GamePart::view()->HideRefresh();
    ny_update::ClearLater(ins);
}

}  // namespace Game
