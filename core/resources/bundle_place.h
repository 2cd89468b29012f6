#pragma once

#include <filesystem>
#include <optional>
#include <string>

namespace Manager {

/// Where a downloaded bundle of that name lies; none when the name would lead out of the bundles' folder.
std::optional<std::filesystem::path> placeOfBundle(const std::string& name);

}  // namespace Manager
