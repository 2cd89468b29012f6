#pragma once

#include "tools/viewer/options.h"

namespace viewer {

/// Puts every piece of clothing on a moving doll: in a window to play with, or as one picture of each kind when there
/// is a file name. Tables and pictures come from the local server, which must run.
void runWardrobe(const Options& options);

}  // namespace viewer
