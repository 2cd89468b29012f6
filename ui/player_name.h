#pragma once

#include <string>

#include "engine/text.h"

/// Writes a player's name; the player himself is called "You" in every language.
void showPlayerName(engine::Text& label, bool own, const std::string& name);
