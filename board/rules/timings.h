#pragma once

#include <cstdint>

namespace Game {

constexpr int rounds_a_match = 4;
constexpr int moves_a_turn = 2;
constexpr int most_moves = 4;  // with the lamp's

}  // namespace Game

/// Seconds after which the rules go on. Pictures fill this time; they never decide it. The server counts with the same.
namespace Game::timing {

constexpr std::int64_t milliseconds(float seconds) {
    return static_cast<std::int64_t>(seconds * 1000 + 0.5f);
}

/// A swap.
constexpr float own_swap = 0.2f;
constexpr float refused_swap = 0.4f;
constexpr float cascade_start = 0.3f;    // after the own swap began
constexpr float shown_swap = 1.05f;      // of another player, until its cascade
constexpr float shown_swap_wait = 0.5f;  // of it, before anything moves

/// A step. The rules say how long it lasts.
constexpr float step_pause = 1;           // of the turn's clock
constexpr float shown_step = 0.7f;        // of another player, after its blasts
constexpr float shown_step_pause = 0.8f;  // of the turn's clock
constexpr float chained_blast = 0.3f;     // later than one of the match itself

/// From a cleared tile to the energy that it gives.
constexpr float score_pause = 0.5f;
constexpr float score_spread = 0.2f;  // by chance
constexpr float score_flight = 0.6f;

/// The match.
constexpr float game_start = 3.5f;
constexpr float game_over = 3;
constexpr float round_hold = 3;
constexpr float turn_start = 2.5f;
constexpr float column_ripple = 0.1f;
constexpr float answer = 2;  // how long the server may take after the own cascade has ended
constexpr float hint_wait = 3;

/// Skills.
constexpr float hammer_swing = 2;
constexpr float hammer_pause = 2.5f;  // of the turn's clock
constexpr float refresh_show = 1;
constexpr float refresh_pause = 2;
constexpr float refresh_flight = 1;

/// Props. How long each takes stands in its row; these are its parts.
constexpr float duck_start = 1.9f;  // until the row's rightmost tile goes,
constexpr float duck_step = 0.3f;   // the next one,
constexpr float duck_fall = 0.1f;   // and until its column falls
constexpr float duck_early = 0.5f;  // for others a special in the row goes off that much sooner
constexpr float lamp_moves[] = {6, 7.3f};

}  // namespace Game::timing
