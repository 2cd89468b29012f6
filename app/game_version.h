#pragma once

#include <cstdint>
#include <functional>

#include "core/build_info.h"

namespace HotFixProject {

/// Decides whether this client may go on, or must be updated first.
class GameVersion {
  public:
    using Finish = std::function<void(bool)>;

    /// The package, which a review names, and the game that the server's demand is compared with.
    static constexpr std::int64_t P_VERSION = AConst::pVersion, G_VERSION = AConst::gVersion;

    /// False when the server wants a newer build.
    static void CheckUpdate(Finish finish);

  private:
    static void HardUpdate();
    static void HotUpdate();

    static inline Finish onFinish;
};

}  // namespace HotFixProject
