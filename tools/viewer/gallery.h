#pragma once

#include "tools/viewer/options.h"

namespace viewer {

/// Shows every widget in every state: as a window to play with, or as pictures when there is a file name.
void runGallery(const Options& options);

}  // namespace viewer
