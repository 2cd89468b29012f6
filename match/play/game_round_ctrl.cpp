/*
 * Shows whose turn it is, and through PlayRound the number of the round as well, then closes the
 * panel after one second.
 */
#include "match/play/game_round_ctrl.h"

#include <string>

#include "board/session/game_part.h"
#include "core/hub/frame_hub.h"
#include "engine/elements/text.h"

namespace HotFixProject::Controller {

void GameRoundCtrl::PlayRound() {
    constexpr int Last = 4;
    constexpr float OverTheTurn = 75;
    if (!gameObject) return;
    const int round = GamePart::Round;
    const bool own = GamePart::own_turn();
    // Comes first, because it hides the round and shows the turn, which the lines below then
    // change. It also opens the panel and starts the timer.
    PlayTurn();
    // Whoever waits is told only the round.
    child("turn").setActive(own);
    child("round").setLocalPosition({0, own ? OverTheTurn : 0});
    child("round").setActive(true);
    // Round 3 gives "ROUND3", 4 and above "FINAL ROUND".
    control<engine::Text>("round/tx_round").setText(round < Last ? "ROUND" + std::to_string(round) : "FINAL ROUND");
}

void GameRoundCtrl::PlayTurn() {
    if (!gameObject) return;
    child("round").setActive(false);
    child("turn").setActive(true);
    child("turn/tx_yTurn").setActive(GamePart::own_turn());
    child("turn/tx_oTurn").setActive(!GamePart::own_turn());
    Open();
    // A close left over from an earlier call would cut the new second short.
    nyFramework::ny_update::ClearLater(*this);
    nyFramework::ny_update::doLater(
        *this, [this] { Close(); }, 1);
}

}  // namespace HotFixProject::Controller
