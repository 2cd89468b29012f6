#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/signal.h"
#include "engine/elements/controls.h"
#include "engine/elements/input_field.h"
#include "engine/scene/component.h"

/// Keys and written texts. Only the newest key listener hears a key, at most one in a frame.
class InputManage final : public engine::Component {
  public:
    static constexpr int Escape = 27, Return = 13;

    using KeyAction = std::function<void(int key)>;
    /// It listens as long as its owner keeps what comes back.
    /// `aboveAll`: before everybody without, also those who come later.
    [[nodiscard]] static engine::Hearing Add(KeyAction action, bool aboveAll = false);
    /// Passes on the first of the keys that went down.
    static void pressed(bool escape, bool enter);

    // Each call adds a listener that gets the field's text; a missing field is ignored.
    using TextAction = std::function<void(const std::string& text)>;
    static void InputFieldValueChangedListener(engine::InputField* input, TextAction func);
    static void InputFildEndEditListener(engine::InputField* input, TextAction func);
    static void OnSubmit(engine::InputField* input, TextAction func);

    /// Pixels that the soft keyboard covers.
    static int GetKeyboardHeight();
    /// The same as a share of the screen's height.
    static float GetKeyboardHeightRatio();

  protected:
    void update(float seconds) override;

  private:
    static inline std::vector<std::weak_ptr<KeyAction>> InputListionList, aboveAll_;
};
