#pragma once

#include <string>

#include "engine/elements/text.h"

/// Fits texts into labels.
struct Util_Text {
    static float GetTextWidth(const engine::Text& label, const std::string& text) { return label.preferredWidth(text); }
    /// The text itself when it fits, else as much of its beginning as fits together with "...", one character at least.
    static std::string LimitWidth(const engine::Text& label, std::string text, float width);
    static void LimitWidth(engine::Text& label, float width) { label.setText(LimitWidth(label, label.text(), width)); }
    /// To the width of the label's own rectangle.
    static void LimitWidth(engine::Text& label);
};
