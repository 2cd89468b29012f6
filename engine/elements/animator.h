#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/scene/component.h"
#include "engine/scene/puppet.h"

namespace engine {

/// Moves the children that its bones name, by the same files; puts them back when it is switched off.
class Animator final : public Component {
  public:
    explicit Animator(PuppetPtr puppet);
    ~Animator() override;

    /// Once, and then the last pose stays. `from` is a part of the state's length between 0 and 1; a negative speed
    /// plays backwards. An unknown state is logged and changes nothing.
    bool play(const std::string& state, float from = 0, float speed = 1, std::function<void()> complete = {});
    const std::string& playing() const;
    float normalizedTime() const;
    bool has(const std::string& state) const;
    float length(const std::string& state) const;
    void advance(float seconds);
    /// Of the running state; 0 holds the pose.
    float speed = 1;
    std::unique_ptr<Component> copy() const override;

  protected:
    void disabled() override;

  private:
    struct State;
    PuppetPtr puppet_;
    std::unique_ptr<State> state_;
};

}  // namespace engine
