#pragma once

#include "engine/elements/image.h"

/// The better the player, the finer the place that he plays in.
void showMatchBackground(engine::Image& picture);
