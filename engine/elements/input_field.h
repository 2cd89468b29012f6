#pragma once

#include <memory>
#include <string>

#include "engine/base/signal.h"
#include "engine/scene/component.h"
#include "engine/scene/node.h"

namespace engine {

class Text;

/// One line of text that the player writes. Its child `Text` shows the content, any other text is a hint.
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

}  // namespace engine
