#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

#include "core/version_file.h"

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
    /// The client has no newer resources to fetch: answers at once.
    void CheckGameVersion(std::int64_t gv, std::function<void()> result);

  private:
    struct Lists;
    void decide(const Lists& lists);
    static void deletePersistent(const VersionFile& list);
};

}  // namespace Manager
