#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/signal.h"
#include "engine/scene/component.h"
#include "engine/scene/node.h"

namespace engine {

class Text;

/// A button that is not interactable swallows the press; one that is switched off lets others handle it.
class Button final : public Component {
  public:
    Signal<> clicked;

    bool interactable() const { return interactable_; }
    void setInteractable(bool interactable);
    /// The look under a finger.
    void setPressed(bool pressed);
    std::unique_ptr<Component> copy() const override;

  private:
    bool interactable_ = true;
};

/// Marks the top of one copy of a template; its toggles form their groups among themselves.
class TemplateRoot final : public Component {
  public:
    std::unique_ptr<Component> copy() const override { return std::make_unique<TemplateRoot>(); }
};

/// On or off; of the toggles that share a group within one template copy at most one is on.
class Toggle final : public Component {
  public:
    Signal<bool> changed;

    explicit Toggle(std::string group = "", bool on = false) : group_(std::move(group)), isOn_(on) {}
    bool isOn() const { return isOn_; }
    /// Raises `changed` exactly when the value changes: first off on the old one, then on on the new one.
    void setIsOn(bool on);
    void setIsOnSilently(bool on);
    bool interactable() const { return interactable_; }
    void setInteractable(bool interactable) { interactable_ = interactable; }
    /// A press: does nothing on the one of a group that is already on.
    void press();
    const std::string& group() const { return group_; }
    std::unique_ptr<Component> copy() const override;

  private:
    void change(bool on, bool silent);

    std::string group_;
    bool isOn_, interactable_ = true;
};

/// A window onto a larger content. The client's own lists move the content; this one only reports where it stands.
class ScrollRect final : public Component {
  public:
    Signal<Vec2> valueChanged;
    Ref<Node> content, viewport;
    bool horizontal = false, vertical = true;

    std::unique_ptr<Component> copy() const override;
    void relink(const Twin& twin) override;

  protected:
    void update(float seconds) override;

  private:
    Vec2 last_;
};

}  // namespace engine
