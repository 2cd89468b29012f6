#pragma once

#include <functional>
#include <iosfwd>
#include <string>

#include "engine/host/window.h"

namespace engine {

/// Gets the rest of its line and gives the answer, in one line. What it throws is answered as an error.
using StepCommand = std::function<std::string(const std::string& arguments)>;

/// Higher modules add what their tests ask and tell.
void addStepCommand(const std::string& name, StepCommand command);

/// Frames run only when a line asks for them, for tests and tools that play the client from outside. Each line gets
/// one answer: "ok", the command's own, or "error: " and a reason. The first answer, "ready", comes unasked.
///
///     step SECONDS [COUNT]    so many frames of this length, with any length
///     press X Y, move X Y, release X Y    in pixels from the lower left corner
///     key NAME, type TEXT    as from a keyboard, heard in the next frame
///     shot FILE    a picture of the window
///     pause, resume, quit
void runSteps(Window& window, std::istream& lines, std::ostream& answers);

}  // namespace engine
