#pragma once

#include "engine/scene/node.h"

// The result is a party: nothing on it stands still.

/// The friends bob, wool falls from the sky, and the rewards come one by one.
void startParty(engine::Node& screen);
/// A team's points count up as soon as they are seen.
void countUp(engine::Node& label, int points);
