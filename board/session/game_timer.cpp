/*
 * Counts the turn's seconds down at each update. runTimer sets and starts the count, Play only
 * opens the round and starts the bar, and Clear stops the count but keeps both values.
 */
#include "board/session/game_timer.h"

#include <fmt/format.h>

#include "board/session/game_part.h"
#include "core/hub/frame_hub.h"
#include "core/tools/loger.h"

namespace Game {
namespace {

constexpr const char* key = "runTimer";

}  // namespace

void game_timer::runTimer(float seconds) {
    GamePart::view()->StopTimer();
    round_time = seconds;
    nyFramework::ny_update::doUpdate(key, tick);
}

void game_timer::Clear() {
    nyFramework::ny_update::RemoveUpdate(key);
}

void game_timer::tick(float seconds) {
    // With a pause of 0.5 and a step of 0.75, the pause falls to 0 and the turn loses 0.25.
    const float paused = std::min(pause_time, seconds);
    pause_time -= paused;
    round_time -= seconds - paused;
}

bool game_timer::CanPlay() {
    if (round_time > 0) return true;
    Loger::Debug("回合结束");
    return false;
}

void game_timer::Play() {
    GamePart::Round_End = false;
    Loger::Debug(fmt::format("倒计时：{}", round_time));
    GamePart::view()->PlayTimer();
}

void game_timer::ResetTimer() {
    pause_time = 0;
    GamePart::view()->ResetTimer();
}

}  // namespace Game
