#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/scene/component.h"

namespace Manager {

/// Calls that wait for game time.
class WaitForTimeManage final : public engine::Component {
  public:
    static inline engine::Ref<WaitForTimeManage> Instance;
    void SetWaitForTime(float time, std::function<void()> func);

  protected:
    void created() override { Instance = this; }
};

/// Runs a list of actions with a pause after each one; what still waits ends with the component.
class WaitForTimeLoopManage final : public engine::Component {
  public:
    using Action = std::function<void()>;

    void Play(float time, std::vector<Action> func, Action finsh);
    /// Ends all that was begun here.
    void Stop();

  protected:
    void destroyed() override { Stop(); }

  private:
    struct Routine {
        float time;
        std::vector<Action> func;
        Action finsh;
        std::size_t next = 0;
    };
    void goOn(const std::shared_ptr<Routine>& routine);
};

}  // namespace Manager
