#pragma once

#include <functional>
#include <memory>

namespace HotFixProject {

/// The start-up: from the entrance over the login scene and its 42 steps to the lobby or into a running match. It also
/// knows what to do when the application goes to the background and comes back.
class Game {
  public:
    static void GameStart();
    /// Runs the steps from stage `idx` on; dropped while a run is under way. `callback` runs when all have reported.
    static void GameInit(int idx, std::function<void()> callback);
    static void init_finish();
    static void OnActive();
    static void OnNactive();

  private:
    /// One run of the steps. Steps may report inside their own call, so stages can nest.
    struct Run;

    static void check_test_version(std::function<void()> done);
    static void startStage(const std::shared_ptr<Run>& run, int stage);
    static void reported(const std::shared_ptr<Run>& run);
};

}  // namespace HotFixProject
