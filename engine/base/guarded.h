#pragma once

#include <exception>

#include "engine/base/log.h"

namespace engine {

/// Runs somebody's code so that its mistake is logged and everybody else goes on.
template <class Action>
void guarded(Action&& action) noexcept {
    try {
        action();
    } catch (const std::exception& error) {
        log(LogLevel::Error, error.what());
    }
}

}  // namespace engine
