#pragma once

#include <string>

#include "engine/elements/text.h"

/// Writes as much of a player's name as the label has room for. The player himself is called "You" in every language,
/// and who has no name a rival.
void showPlayerName(engine::Text& label, bool own, const std::string& name);
