#pragma once

#include <cstdint>

/// Opens a player's card over the match; its panel lies in a higher module.
void openPlayerCard(std::int64_t uid);
