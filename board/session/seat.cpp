/*
 * Changes the match record of a player and then has the view show the new state. The functions
 * that take a uid look the player up anew and do nothing if he is not found, so delayed calls may
 * use them with an old uid.
 */
#include "board/session/seat.h"

#include "board/session/game_part.h"

namespace Game::seat {
namespace {

constexpr int big_move = 40;  // in tiles

}  // namespace

void SetTurn(std::int64_t uid, int moves) {
    VexMatch3::PlayerInfo* player = GamePart::GetPlayerInfo(uid);
    if (!player) return;
    player->set_remain_play_times(moves);
    GamePart::view()->SetTurn(*player);
}

void ResetTurn() {
    for (VexMatch3::PlayerInfo& player : GamePart::player_list) player.set_remain_play_times(moves_a_turn);
    GamePart::view()->ResetTurn();
}

// With a limit of 5, a player at 4 gets 5, and one at 5 or above keeps what he has.
void AddTurn(std::int64_t uid, int most) {
    VexMatch3::PlayerInfo* player = GamePart::GetPlayerInfo(uid);
    if (!player || player->remain_play_times() >= most) return;
    player->set_remain_play_times(player->remain_play_times() + 1);
    GamePart::view()->AddTurn(*player);
}

void SetTool(std::int64_t uid, int energy) {
    VexMatch3::PlayerInfo* player = GamePart::GetPlayerInfo(uid);
    if (!player) return;
    const auto cost = GamePart::link().prop_cost(player->props().props_kind());
    // At a cost of 10, an energy of 12 is stored as 10. Without a known cost it is stored as
    // given.
    player->mutable_props()->set_energy_points(cost ? std::min(energy, *cost) : energy);
    GamePart::view()->SetTool(*player);
}

void AddTool(std::int64_t uid, int energy) {
    if (const VexMatch3::PlayerInfo* player = GamePart::GetPlayerInfo(uid)) {
        // Goes through `SetTool`, so the sum is held to the same limit.
        SetTool(uid, player->props().energy_points() + energy);
    }
}

void SetSkill(std::int64_t uid, GameCommon::SkillsKind kind, bool can_use) {
    VexMatch3::PlayerInfo* player = GamePart::GetPlayerInfo(uid);
    if (!player) return;
    for (VexMatch3::Skills& skill : *player->mutable_skills_list()) {
        if (skill.skills_kind() == kind) skill.set_can_use(can_use);
    }
    GamePart::view()->SetSkill(*player, kind);
}

// The remaining moves must already be counted down at this call, or the last move of the match is
// not recognised.
void EndMove(std::int64_t uid, int points) {
    VexMatch3::PlayerInfo* player = GamePart::GetPlayerInfo(uid);
    if (!player) return;
    player->set_score(player->score() + points);
    GamePart::view()->AddScore(*player, points);
    // Robots comment on their last move instead; the local player's own one is as good as any other.
    const bool last = GamePart::Round == rounds_a_match && player->remain_play_times() == 0;
    if (last && uid != GamePart::link().Uid()) {
        GamePart::link().last_move(uid);
    } else if (points >= big_move) {
        // Exactly 40 points are enough. The local player's last move also ends up here if it is
        // big.
        GamePart::link().big_move(uid);
    }
}

}  // namespace Game::seat
