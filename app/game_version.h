#pragma once

#include <functional>
#include <string>

namespace HotFixProject {

/// Decides whether this client may go on, or must be updated first.
class GameVersion {
  public:
    using Finish = std::function<void(bool)>;

    /// False when the server wants a newer build.
    static void CheckUpdate(Finish finish);

  private:
    static void HardUpdate();
    static void HotUpdate();

    static inline Finish onFinish;
};

}  // namespace HotFixProject
