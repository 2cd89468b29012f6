#pragma once

#include <string>

struct TextManager {
    /// Puts a text on the system's clipboard.
    static void Copy(const std::string& text);
};
