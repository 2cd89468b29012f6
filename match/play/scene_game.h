#pragma once

#include <memory>

#include "match/play/game_round_ctrl.h"

/// Brings a match scene to life as soon as it is the active one.
struct scene_game {
    /// Enters the match of two or four players.
    static void init(int pCount);
    /// Only what every match has. The scene's canvas comes back.
    static engine::Node& wire(int pCount, int rounds);
    /// Dolls and cards of two players get their pictures a moment after the scene has begun, and are seen with them.
    static void comeFurnished(engine::Node& canvas);

    /// The running match's banner; none beside a match.
    static inline std::shared_ptr<HotFixProject::Controller::GameRoundCtrl> game_round;
};
