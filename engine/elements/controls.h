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

/// One line of text that the player writes. Its child `Text` shows the content, its child `Text_<digits>` the hint.
class InputField final : public Component {
  public:
    Signal<const std::string&> valueChanged, endEdit, submitted;

    const std::string& text() const { return text_; }
    /// Never raises an event for an equal text, so that a handler may write the text back.
    void setText(const std::string& text);
    bool interactable() const { return interactable_; }
    void setInteractable(bool interactable) { interactable_ = interactable; }
    bool focused() const;
    void focus();
    void unfocus();
    /// The field that is being written into, or none.
    static InputField* active();

    // From the window.
    void write(const std::string& text);
    /// What an input method is still putting together; it is shown, but not yet part of the text.
    void compose(const std::string& text);
    enum class Edit { Backspace, Delete, Left, Right, Home, End, SelectAll, Copy, Cut, Paste, Submit, Cancel };
    void edit(Edit edit, bool select = false);
    void placeCursor(Vec2 local, bool select);

    std::unique_ptr<Component> copy() const override;
    void relink(const Twin& twin) override;

  protected:
    void created() override;
    void update(float seconds) override;
    void disabled() override;
    void destroyed() override;

  private:
    void show();
    void scroll(Node& label, Text& text, std::size_t cursor);
    void showCursor(Node& label, const Text& text, std::size_t cursor, std::size_t anchor);

    std::string text_, composed_;
    std::size_t cursor_ = 0, anchor_ = 0;
    float blink_ = 0;
    /// How far the label stands from its own place.
    float scrolled_ = 0;
    Ref<Node> cursorBar_, selectionBar_;
    bool interactable_ = true;
};

/// Height of the soft keyboard in pixels; set by the phone's host or a test.
struct SoftKeyboard {
    static int height;
    static bool visible;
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
