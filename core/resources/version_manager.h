#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <vector>

#include "core/resources/version_file.h"

namespace Manager {

/// Decides which set of bundles the client uses: the one that came in the package or a newer downloaded one.
class VersionManager {
  public:
    static constexpr const char* CONF_FILE_NAME = "files.txt";

    enum class Choice {
        None,
        Packaged,
        /// The packaged set is newer: the downloaded one is of no use any more.
        PackagedOnly,
        Persistent,
    };
    /// Of the two lists; one that is missing, unreadable or empty is none.
    static Choice choose(const std::optional<VersionFile>& persistent, const std::optional<VersionFile>& packaged);

    static VersionManager& Instance();
    /// Reads both lists and sets the folder from which bundles are loaded. Tries again until there is a set.
    void LoadLocalConf(std::function<void()> finish);
    /// How a download of newer resources goes on: loaded and all kilobytes, one number at its end, none when it failed.
    using Progress = std::vector<float>;
    /// Gives no progress when there is nothing newer, which is always so: contents come with the build.
    void CheckGameVersion(std::int64_t gv, const std::function<void(const Progress* progress)>& result);

  private:
    struct Lists;
    void decide(const Lists& lists);
    static void deletePersistent(const VersionFile& list);
};

}  // namespace Manager
