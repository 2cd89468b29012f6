/*
 * Cuts a text to a width by letting the label measure beginnings of it, and appends three dots.
 */
#include "core/content/util_text.h"

#include <algorithm>
#include <vector>

#include "engine/base/characters.h"
#include "engine/scene/node.h"

std::string Util_Text::LimitWidth(const engine::Text& label, std::string text, float width) {
    if (GetTextWidth(label, text) <= width) return text;
    const float room = width - GetTextWidth(label, "...");
    // Measuring takes its time, so the range is halved. One character stays whatever the room.
    const std::vector<std::size_t> starts = engine::characterStarts(text);
    const auto tooWide = [&](std::size_t end) { return GetTextWidth(label, text.substr(0, end)) > room; };
    const auto firstEnd = starts.begin() + 1;
    const auto end = std::partition_point(firstEnd, starts.end(), [&](std::size_t some) { return !tooWide(some); });
    // `end` is the first cut that is too wide, so the one before it is the longest that fits. If
    // even the first is too wide, it is taken all the same.
    text.resize(end == firstEnd ? *firstEnd : *std::prev(end));
    return text + "...";
}

void Util_Text::LimitWidth(engine::Text& label) {
    LimitWidth(label, label.node().size().x);
}
