#include "ui/look/manage_text_size.h"

#include "core/content/emoji_codes.h"
#include "engine/scene/node.h"

void ManageTextSize::Calculateout(const std::string& text, engine::Text& label, engine::Vec2 size,
                                  std::function<void()> finish) {
    timers_.clear();
    const std::string shown = withEmoji(text);
    const float width = label.preferredWidth(shown);
    label.setText(shown);
    engine::Text::Style style = label.style();
    // A line that fits stays one, although its words take a little more room one by one.
    style.wrap = width > size.x;
    // Where the lines begin depends on the writing.
    style.align = label.readsRightToLeft() ? engine::Text::Align::Right : engine::Text::Align::Left;
    label.setStyle(style);
    if (style.wrap || shown.find('\n') != std::string::npos) size.y = label.preferredHeight(shown, size.x);
    label.node().setSize({std::min(width, size.x), size.y});
    nyFramework::ny_update::doLater(
        timers_,
        [label = engine::Ref(label), finish = std::move(finish)] {
            if (label) finish();
        },
        0);
}
