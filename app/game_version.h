#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "core/resources/build_info.h"
#include "core/resources/version_manager.h"

namespace HotFixProject {

/// Decides whether this client may go on, or must be updated first.
class GameVersion {
  public:
    using Finish = std::function<void(bool)>;

    /// The package, which a review names, and the game that the server's demand is compared with.
    static constexpr std::int64_t P_VERSION = AConst::pVersion, G_VERSION = AConst::gVersion;

    /// False when the server wants a newer build.
    static void CheckUpdate(Finish finish);
    /// Forgets a question to the server that waits to be asked again.
    static void Clear();

    /// How far the check is: "hard_update" asks for a newer build, "hot_update" for newer resources; then follows
    /// "start", "true" or "fail".
    static inline std::string _status;
    /// Goes on from that state; "" from the one that it is in.
    static void check_status(const std::string& s);
    /// Hears of newer resources: there are none, or how their download goes on.
    static void updated(const ::Manager::VersionManager::Progress* progress);

  private:
    static void HardUpdate();
    static void HotUpdate();
    static void end(bool success);

    static inline Finish onFinish;
};

}  // namespace HotFixProject
