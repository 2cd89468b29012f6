#pragma once

#include <string>
#include <vector>

namespace viewer {

struct Options {
    std::string bundles = "build/bundles/ANDROID/ab";
    std::string name, picture, language = "English";
    int width = 750, height = 1334;
    std::vector<std::string> show, hide;
    bool everything = false, paths = false;
    /// The widgets in place of a screen.
    bool gallery = false;
    /// Clothes on a doll in place of a screen, and where their server is.
    bool wardrobe = false;
    std::string settings = "settings.json";
    /// Seconds that the screen has run; without it puppets stand in the poses meant for previews.
    float time = 0;
};

extern const char* const help;

/// Throws with a text for the user.
Options readOptions(const std::vector<std::string>& words);

}  // namespace viewer
