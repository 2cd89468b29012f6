#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/files/bundle.h"

namespace viewer {

using Bundles = std::vector<std::shared_ptr<engine::Bundle>>;

/// All packed bundles of a folder, their fonts ready for use.
Bundles openAll(const std::string& folder);
/// The first file of that kind and name; none when no bundle has it.
std::shared_ptr<const std::string> findFile(const Bundles& bundles, const char* type, const std::string& name);

}  // namespace viewer
