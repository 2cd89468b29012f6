#pragma once

#include <cstddef>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "core/resources/version_file.h"

namespace Manager {

/// Brings the downloaded set of bundles up to the list of a file host. A bundle takes its place only when all of it is
/// there, so what fails or is interrupted leaves the old files whole, and the next update goes on from there.
class ResourceUpdate : public std::enable_shared_from_this<ResourceUpdate> {
  public:
    /// Kilobytes that are there, and all that were missing.
    using Progress = std::function<void(float loaded, float all)>;
    /// False when something is still missing.
    using Finish = std::function<void(bool complete)>;

    /// `url` is the folder of the host's list and bundles; `current` the list that the client goes by.
    static void run(std::string url, VersionFile current, Progress progress, Finish finish);

  private:
    ResourceUpdate(std::string url, VersionFile current, Progress progress, Finish finish);
    void compare(const VersionFile& server);
    void loadNext();
    /// Whether the bundle is whole and in its place.
    bool take(const AbConf& conf, const std::string& bytes);
    void writeList();
    void end();

    std::string url_, serverVersion_;
    VersionFile list_;
    Progress progress_;
    Finish finish_;
    std::vector<AbConf> missing_, failed_;
    std::size_t next_ = 0;
    float all_ = 0, loaded_ = 0, unwrittenSize_ = 0;
    int unwrittenFiles_ = 0;
    bool secondPass_ = false;
};

}  // namespace Manager
