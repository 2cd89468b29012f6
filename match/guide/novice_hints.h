#pragma once

#include "board/rules/hint.h"

/// Points at the best that a new player can do when he hesitates.
void showHint(const Game::hint& hint);
