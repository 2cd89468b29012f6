/*
 * Shows what a tile or special earns and books it through the seat functions once the picture's
 * time is over, with delayed calls under one key that can be dropped together.
 */
#include "board/session/rewards.h"

#include "board/rules/step.h"
#include "board/rules/timings.h"
#include "board/session/game_part.h"
#include "board/session/seat.h"
#include "core/hub/frame_hub.h"

using nyFramework::ny_update;

namespace Game {
namespace {

constexpr const char* key = "rewards";

}  // namespace

void rewards::energy(const game_star& star, std::int64_t uid) {
    const VexMatch3::PlayerInfo* player = GamePart::GetPlayerInfo(uid);
    if (!player) return;
    // By its own chance: the match's generator belongs to the board.
    const float pause = timing::score_pause + ny_Random::Range(0.0f, timing::score_spread);
    GamePart::view()->PlayScore(star, *player, pause, timing::score_flight);
    // Keeps the uid, not the record: the player is looked up again when the energy arrives, after
    // the same pause and flight as shown.
    ny_update::doLater(
        key, [uid] { seat::AddTool(uid, 1); }, pause + timing::score_flight);
}

void rewards::extra_move(cell special, std::int64_t uid) {
    GamePart::view()->PlayExtraMove(special);
    ny_update::doLater(
        key, [uid] { seat::AddTurn(uid); }, banner_time);
}

void rewards::Clear() {
    ny_update::ClearLater(key);
}

}  // namespace Game
