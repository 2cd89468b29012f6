#pragma once

#include <string>
#include <string_view>
#include <typeinfo>
#include <utility>

#include "engine/base/key.h"

namespace engine {

/// What the exception that is being handled says.
std::string failureMessage();
/// Logs the exception that is being handled: first its message, then its type and where it was caught.
void logFailure(std::string_view where);

/// A type's name as it stands in the code.
std::string typeName(const std::type_info& type);

/// Runs somebody else's code; whatever it throws is logged and ends here, and everybody else goes on. False when it
/// threw. `what` and `key` tell the log whose code it was.
template <class Action>
bool guarded(std::string_view what, const Key& key, Action&& action) {
    try {
        std::forward<Action>(action)();
        return true;
    } catch (...) {
        logFailure(std::string(what) + " [" + key.describe() + "]");
        return false;
    }
}
template <class Action>
bool guarded(Action&& action) {
    return guarded("callback", "", std::forward<Action>(action));
}

}  // namespace engine
