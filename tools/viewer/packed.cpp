/*
 * Opens the .ab bundles below a folder, loads their fonts and looks files up in them by type and
 * name, bundle by bundle.
 */
#include "tools/viewer/packed.h"

#include <filesystem>

#include "engine/drawing/font_set.h"

namespace viewer {

Bundles openAll(const std::string& folder) {
    Bundles bundles;
    // Subfolders count too, and a bundle that openNow returns as null is left out.
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder))
        if (file.path().extension() == ".ab")
            if (auto bundle = engine::Bundle::openNow(file.path().string())) bundles.push_back(std::move(bundle));
    for (const std::shared_ptr<engine::Bundle>& bundle : bundles) engine::loadFonts(*bundle);
    return bundles;
}

std::shared_ptr<const std::string> findFile(const Bundles& bundles, const char* type, const std::string& name) {
    for (const std::shared_ptr<engine::Bundle>& bundle : bundles)
        if (auto bytes = bundle->bytes(type, name)) return bytes;
    return nullptr;
}

}  // namespace viewer
