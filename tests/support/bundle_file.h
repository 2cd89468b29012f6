/*
 * Writes the given texts out as real files and has Python's zipfile module pack them, giving an
 * empty path when that command fails.
 */
#pragma once

#include <cstdlib>
#include <map>
#include <string>

#include "tests/support/temp_folder.h"

/// Packs files ("curve/fade.json") as a bundle and gives its path.
inline std::string packBundle(const TempFolder& folder, const std::string& name,
                              const std::map<std::string, std::string>& files) {
    const std::filesystem::path content = folder.path / (name + "-content");
    for (const auto& [file, text] : files) {
        std::filesystem::create_directories((content / file).parent_path());
        std::ofstream(content / file, std::ios::binary) << text;
    }
    const std::string bundle = folder.path / (name + ".ab");
    const std::string command = "cd '" + content.string() + "' && /usr/bin/python3 -m zipfile -c '" + bundle + "' */";
    return std::system(command.c_str()) == 0 ? bundle : "";
}
