#pragma once

#include <functional>
#include <memory>

#include "match/guide/guide_base.h"
#include "match/guide/guide_ctrl.h"
#include "progress/guide_progress.h"

/// Leads a new player through the game, step by step, and tells whether he gets hints later on.
struct GuidePart : GuideProgress {
    using Step = std::shared_ptr<GameGuide::guide_base>;

    /// Over the scene that shows; none before the first one has come.
    static inline std::shared_ptr<HotFixProject::Controller::GuideCtrl> Ctrl;
    /// Makes a step by number. Without it there is no tutorial: a higher module sets it when the client has all that
    /// the steps lead through.
    static inline std::function<Step(int step)> create;

    /// The lobby stands: goes on where the player is.
    static void Init();
    /// Begins a step, and tells the server unless it is the present one. One that does not exist ends the tutorial.
    static void Guide(int step);
    /// Leads somewhere else before the tutorial goes on.
    static void Lead(Step way);
    /// The scene of a match is gone: nothing goes on until the lobby stands.
    static void Leave();

    /// A hint may be shown in the running match: to new players, and only when they can do something.
    static bool CanPlay();

  private:
    /// The lobby's own overlay.
    static void open(std::function<void()> opened);
    /// Tells the server, until it has heard of the present step: the next one may need what this one brings.
    static void report(int step);
    static void begin(Step next, std::function<void()> finish);
    static void onGuideFinish();
    /// A step ends inside its own call, and must live until that returns.
    static void keepForNow();

    static inline Step guide;
    /// The server has missed a step.
    static inline bool unheard_ = false;
};
