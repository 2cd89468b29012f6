#pragma once

#include <string>

/// A text of the player's language with `what` in every place that it leaves open.
std::string filledText(int id, const std::string& what);
