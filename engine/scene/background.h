#pragma once

#include <functional>

namespace engine {

/// Runs `work` on another thread. What it returns runs on the main thread, in a later frame. `work` moves its callbacks
/// into that, because what they hold may only end on the main thread. Only the main thread may ask for it.
void inBackground(std::function<std::function<void()>()> work);
/// Whether anything that was asked for so has yet to come.
bool anythingOnItsWay();

}  // namespace engine
