#pragma once

#include <functional>
#include <map>

#include "engine/base/key.h"
#include "engine/elements/controls.h"

/// Ties clicks to buttons, with a shortest time between two clicks. Every press is heard, also one that comes too soon.
class Util_Button {
  public:
    using Action = std::function<void()>;
    using CancelAction = std::function<void(engine::Button&)>;

    /// A second registration replaces the action and lets the next press through at once.
    static void Register(engine::Button& button, Action click, float interval = .5f, CancelAction cancel = {});
    /// Also happens by itself when the button is destroyed.
    static void Cancel(engine::Button& button);
    /// A press, by the player or for him.
    static void onClick(engine::Button& button);
    /// Clickable, or greyed out with everything on it.
    static void ActiveButton(engine::Button& button, bool active);

  private:
    struct Registration {
        Action click;
        CancelAction cancel;
        float interval;
        double lastTime;
        engine::Node::HookId hook;
    };
    static std::map<engine::Key, Registration>& registrations();
};
