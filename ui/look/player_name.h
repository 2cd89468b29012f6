#pragma once

#include <string>

#include "engine/elements/text.h"

/// Writes as much of a player's name as the label has room for; the player himself is called "You" in every language.
void showPlayerName(engine::Text& label, bool own, const std::string& name);
