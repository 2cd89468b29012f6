#pragma once

#include <functional>
#include <string>

#include "core/hub/frame_hub.h"
#include "engine/elements/text.h"

/// Fits the label of a bubble to its text: a short text keeps its own width, a long one is wrapped and grows downwards.
/// Emoji that were written as codes are shown as pictures.
class ManageTextSize {
  public:
    /// Shows the text and gives the label its size: at most as wide as `size`, and as high while one line is enough.
    /// `finish` runs soon after, but not within the call; a new call or Clear takes it back.
    void Calculateout(const std::string& text, engine::Text& label, engine::Vec2 size, std::function<void()> finish);
    void Clear() { timers_.clear(); }

  private:
    nyFramework::Timers timers_;
};
