#pragma once

#include <string>

/// What the phone remembers of its user: whom he logs in as, what he allows. It outlives all that the game forgets.
struct PhoneMemory {
    static std::string read(const std::string& name);
    static void write(const std::string& name, const std::string& value);
};
