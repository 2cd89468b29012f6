/*
 * Maps a bundle's name to its path in the download folder.
 */
#include "core/resources/bundle_place.h"

#include "core/resources/app_const.h"
#include "core/tools/strings.h"

std::optional<std::filesystem::path> Manager::placeOfBundle(const std::string& name) {
    const std::filesystem::path inside = std::filesystem::path(trimmed(name)).lexically_normal();
    // Normalising has moved any climb to the front: "a/../../b" is now "../b" and is refused.
    if (inside.empty() || inside.has_root_path() || *inside.begin() == "..") return std::nullopt;
    return AppConst::PersistentDataABPath() / inside;
}
