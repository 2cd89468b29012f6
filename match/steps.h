#pragma once

/// What a start does for the match: hears the game server, and learns where the player was when he left.
void registerMatchSteps();
