/*
 * Waits a while, then has a hint searched for in the background and shows what is found. CheckBast
 * restarts the wait, search starts the job, and an update under the same key asks for its result.
 * Clear ends both the wait and the asking; a job already running is not stopped, but its result is
 * no longer picked up.
 */
#include "board/session/game_tips.h"

#include <future>

#include "board/rules/timings.h"
#include "board/session/game_part.h"
#include "core/hub/frame_hub.h"
#include "core/tools/loger.h"

using nyFramework::ny_update;

namespace Game {
namespace {

constexpr const char* key = "game_tips";

hint_snapshot snapshot() {
    hint_snapshot seen = take_snapshot(GamePart::board);
    const std::int64_t uid = GamePart::link().Uid();
    seen.own_kind = GamePart::UserKind(uid);
    seen.can_use_prop = GamePart::CanUseProp(uid);
    seen.can_use_hammer = GamePart::CanUseSkill(uid, GameCommon::SkHammer);
    seen.can_use_refresh = GamePart::CanUseSkill(uid, GameCommon::SkSwap);
    seen.busy = game_logic2::checking();
    return seen;
}

/// The search gets a copy of the board and runs elsewhere, so that no frame waits for it.
void search() {
    if (!GamePart::link().can_show_hint()) return;
    // A packaged_task can only be moved, while std::function needs something it can copy, so the
    // lambda holds it by shared pointer.
    const auto job = std::make_shared<std::packaged_task<hint()>>([seen = snapshot()] { return find_hint(seen); });
    const std::shared_future<hint> found = job->get_future();
    GamePart::link().run_in_background([job] { (*job)(); });
    ny_update::doUpdate(key, [found](float) {
        // Waiting for zero seconds only asks whether the result is there.
        if (found.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return;
        const hint hint = found.get();
        ny_update::RemoveUpdate(key);
        if (hint.type != hint_type::none) GamePart::link().show_hint(hint);
    });
}

}  // namespace

void game_tips::CheckBast() {
    Clear();
    ny_update::doLater(key, search, timing::hint_wait);
}

void game_tips::Clear() {
    GamePart::link().hide_hint();
    ny_update::ClearLater(key);
    ny_update::RemoveUpdate(key);
    Loger::Debug("清楚引导");
}

}  // namespace Game
