#pragma once

#include <memory>

#include "match/guide/guide_ctrl.h"
#include "progress/guide_progress.h"

/// Leads a new player through the game, and tells whether he gets hints.
struct GuidePart : GuideProgress {
    /// The hand over the scene that shows; none before the first one has come.
    static inline std::shared_ptr<HotFixProject::Controller::GuideCtrl> Ctrl;
    /// A hint may be shown in the running match: to new players, and only when they can do something.
    static bool CanPlay();
};
