#pragma once

#include <nlohmann/json.hpp>

/// Tells the game something, in a later frame as phones do.
void answerGame(const nlohmann::ordered_json& message);
