#pragma once

#include <string>
#include <string_view>
#include <typeinfo>
#include <utility>

#include "engine/base/key.h"

/// What the exception that is being handled says.
std::string failureMessage();
/// Logs the exception that is being handled: first its message, then its type and where it was caught.
void logFailure(std::string_view where);

/// A type's name as it stands in the code.
std::string typeName(const std::type_info& type);

/// Runs somebody else's callback; whatever it throws is logged and ends here. False when it threw.
/// `what` and `key` tell the log whose callback it was.
template <class Callback>
bool guarded(std::string_view what, const engine::Key& key, Callback&& callback) {
    try {
        std::forward<Callback>(callback)();
        return true;
    } catch (...) {
        logFailure(std::string(what) + " [" + key.describe() + "]");
        return false;
    }
}
