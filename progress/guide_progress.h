#pragma once

/// How far the player has come in the tutorial. Its driver, in a higher module, writes this; everybody may ask.
struct GuideProgress {
    /// 1 to 11 are steps of the tutorial; above them it is over. Start-up sets it.
    static inline int GuideStep = 0;
    /// A match of the tutorial runs. The server knows of no such match.
    static inline bool game_init = false;

    /// Steps 3 to 9 are played in a match of its own.
    static constexpr int FirstStepOfTheMatch = 3, FirstStepAfterTheMatch = 10, LastStep = 11;
    /// From the tap that opens the tutorial's match until its result is left.
    static bool matchRuns() {
        return game_init || (GuideStep >= FirstStepOfTheMatch && GuideStep < FirstStepAfterTheMatch);
    }

    /// Where the tutorial goes on when the server remembers `status`: one that was left before its match was won begins
    /// anew.
    static constexpr int stepAfter(int status) { return status <= 8 ? 1 : status == 9 ? 10 : status; }
};
