/*
 * Counts the living covers and reports to the game only when the count changes between none and
 * some.
 */
#include "desktop/cover.h"

#include "core/hub/application_manager.h"
#include "core/hub/frame_hub.h"

namespace {

int covers = 0;
bool covered = false;

void tellGame() {
    if (covered == (covers > 0)) return;
    covered = !covered;
    if (ApplicationManager::PauseEvent) ApplicationManager::PauseEvent(covered);
}

}  // namespace

Cover::Cover() {
    ++covers;
    tellGame();
}

Cover::~Cover() {
    --covers;
    // Delayed, so that a cover made before then keeps the game paused without a resume in between.
    nyFramework::ny_update::doLater("phone's cover", tellGame, 0);
}
