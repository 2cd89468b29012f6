#pragma once

#include <memory>

#include "match/guide/guide_ctrl.h"

/// How far the player has come in the tutorial, and whether he gets hints.
struct GuidePart {
    /// The hand over the scene that shows; none before the first one has come.
    static inline std::shared_ptr<HotFixProject::Controller::GuideCtrl> Ctrl;
    /// 1 to 11 are steps of the tutorial; above them it is over. Start-up sets it.
    static inline int GuideStep = 0;
    /// A match of the tutorial runs. The server knows of no such match.
    static inline bool game_init = false;

    /// Where the tutorial goes on when the server remembers `status`: one that was left before its match was won begins
    /// anew.
    static constexpr int stepAfter(int status) { return status <= 8 ? 1 : status == 9 ? 10 : status; }

    /// A hint may be shown in the running match: to new players, and only when they can do something.
    static bool CanPlay();
};
