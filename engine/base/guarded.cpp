/*
 * Turns the exception being handled into text and log entries.
 */
#include "engine/base/guarded.h"

#include <cxxabi.h>

#include <cstdlib>
#include <exception>
#include <memory>

#include "engine/base/log.h"

namespace engine {

std::string failureMessage() {
    try {
        // Throws the current exception again to learn its type; outside a catch block this would
        // end the program.
        throw;
    } catch (const std::exception& error) {
        return error.what();
    } catch (...) {
        return "unknown exception";
    }
}

void logFailure(std::string_view where) {
    const std::type_info* type = abi::__cxa_current_exception_type();
    log(LogLevel::Error, failureMessage());
    log(LogLevel::Error, "  " + (type ? typeName(*type) : "unknown type") + " in " + std::string(where));
}

std::string typeName(const std::type_info& type) {
    // The demangled name is allocated with malloc, so free must release it. Null means failure,
    // and the raw name is used.
    std::unique_ptr<char, decltype(&std::free)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr),
                                                     std::free);
    return name ? name.get() : type.name();
}

}  // namespace engine
